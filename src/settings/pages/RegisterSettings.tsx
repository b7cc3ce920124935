/*
 * Gathers the settings for the product modal, PIN protection, cart and checkout of the register.
 * Controls marked `device` belong to the device in use, while the two about collapsing modifiers
 * lack that mark. One of those two depends on the other and is shown just while it is on. The page
 * itself holds no state; it reads the one setting that this condition needs.
 */
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";
import { numberToBoolean } from "@/values/flags";

export function RegisterSettings() {
  // Read without the device argument, to match the switch for the same key below, which has no
  // `device` either. If one of them changed scope alone, the dependent switch would follow a
  // different value from the one being toggled.
  const [collapses] = useSetting("PRODUCT_COLLAPSED_MODIFIERS");
  // Hiding the variants switch doesn't write to its setting, so its stored value is still there
  // when collapsing is turned on again. In the logout field, `toValue` replaces blank text with
  // "300". Other text passes unchanged, including "0", which is a non-empty string and therefore
  // truthy.
  return (
    <SettingsGroup
      label="Register Settings"
      description="Anything associated with the register and point of sale device as a whole."
    >
      <SettingsSection title="Product Modal Options">
        <SettingsItem
          iKey="PRODUCT_COLLAPSED_MODIFIERS"
          text="Collapse Modifiers on Product Modal by Default"
          description="When opening a product modal, modifiers will be collapsed by default."
        />
        {numberToBoolean(collapses) && (
          <SettingsItem
            iKey="PRODUCT_COLLAPSED_IGNORE_VARIANTS"
            text="Ignore Auto Collapsing Sizing Modifiers"
            description='Ignore collapsing sized modifiers when "Collapse Modifiers on Product Modal by Default" is enabled.'
          />
        )}
        <SettingsItem
          device
          iKey="PRODUCT_MODAL_V2_ENABLED"
          text="Modifier Tab View on Product Modal"
          description="Have modifiers show up as tabs on the product modal."
        />
      </SettingsSection>
      <SettingsSection title="Register Options">
        <SettingsItem
          device
          iKey="PIN_PROTECT_POS"
          text="Employee Pin Protect Point of Sale"
          description="Employees will need to use their employee pin when using the point of sale. This is a setting per device."
        />
        <SettingsField
          device
          iKey="PIN_PROTECT_DURATION"
          label="Employee Protection Auto Logout (Seconds)"
          keyboardType="number-pad"
          toValue={(text) => text || "300"}
        />
      </SettingsSection>
      <SettingsSection title="Register Cart Options">
        <SettingsItem
          device
          iKey="ALWAYS_SHOW_PATRON_CHECKOUT"
          text="Always Show Patron Attach Button"
          description="If this is turned on, the patron attach button will be displayed in the top right of the cart at all times. This is a setting per device."
        />
      </SettingsSection>
      <SettingsSection title="Register Checkout Options">
        <SettingsItem
          device
          iKey="FILTER_PATRON_GIFT_CARDS"
          text="Only gift cards attached to the checkout patron"
          description="If this is turned on and a patron is attached during checkout, gift cards attached to a different patron will not appear in search."
        />
      </SettingsSection>
    </SettingsGroup>
  );
}
