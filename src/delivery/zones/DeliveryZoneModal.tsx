/*
 * Holds one sheet with a form that serves both for a new zone and for an existing one. A parent
 * calls `open` through a ref, with a zone to change it or with nothing to create one; that sets
 * the baseline for finding changes and remounts the form. A valid form hands its values to
 * `submit`, which converts them to record fields and sends either the changed fields or a whole
 * new zone. `saving` runs the request, and its busy state drives the button and the inputs.
 */
import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import type { ZoneFields } from "@/backoffice/delivery";
import type { DeliveryZone } from "@/records/delivery";
import type { WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Inputs } from "@/ui/dialogs/Inputs";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";
import { ModalText } from "@/ui/fields/ModalText";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { fetchZoneColor } from "../colors";
import { amounts, toZoneFields, toZoneValues, type ZoneValues, zoneSchema } from "./zoneForm";

/** Creates a zone, or changes its name and its amounts. Its corners are drawn on the map. */
export class DeliveryZoneModal extends Component<WithActions, { zone?: DeliveryZone; opening: number }> {
  private readonly sheet = createRef<TaveModal>();
  /**
   * One ref for each amount, at the same index as in `amounts`, so that a field can find the one
   * after it.
   */
  private readonly fields = amounts.map(() => createRef<ModalText>());
  private readonly saving = new Submission(this);
  /**
   * Set by `open` and not by the constructor, so `open` has to run before `submit` may read it.
   */
  private changes!: OwnChanges<ZoneFields>;

  override state = { zone: undefined as DeliveryZone | undefined, opening: 0 };

  /**
   * A submission left over from an earlier opening is abandoned first, so that it is not taken for
   * one of the zone opened now.
   */
  open = (zone?: DeliveryZone) => {
    this.saving.abandon();
    // The baseline goes through the same two conversions as the submitted values. Were the raw
    // record used, a mere difference in form could pass for a change by the user.
    this.changes = new OwnChanges(toZoneFields(toZoneValues(zone)));
    // The count goes up even when the same zone is opened twice. As the form's key it forces a new
    // mount, which drops what was typed last time.
    this.setState(({ opening }) => ({ zone, opening: opening + 1 }));
    this.sheet.current?.open();
  };

  private readonly submit = (values: ZoneValues) => {
    const { changeDeliveryZone, createDeliveryZone } = this.props.actions;
    const { zone } = this.state;
    const fields = toZoneFields(values);
    return this.saving.run({
      // Only what differs from the baseline is handed over for an existing zone. A new one takes
      // every field and a colour, whose first character is cut off.
      send: () =>
        zone
          ? changeDeliveryZone(zone.ID, this.changes.of(fields))
          : createDeliveryZone({ ...fields, COLOR: fetchZoneColor().slice(1) }),
      done: () => this.sheet.current?.close(),
      failed: ["Error", "The zone could not be saved."],
      unanswered: zone ? undefined : MAY_EXIST,
    });
  };

  override render() {
    const title = this.state.zone ? "Save Zone" : "Create Zone";
    return (
      <TaveModal ref={this.sheet} full backdropOpacity={0.9} label={title}>
        {() => this.renderForm(title)}
      </TaveModal>
    );
  }

  private renderForm(title: string) {
    const { zone, opening } = this.state;
    // Makes the keyboard's return key move on to the amount at `next`. The name leads to 0 and
    // each amount to its own index plus one. After the last of the five, `fields[5]` is undefined,
    // and spreading that adds no props.
    const leadTo = (next: number) =>
      this.fields[next] && {
        returnKeyType: "next" as const,
        // The ref is read when the key is pressed, since it is still empty during the first
        // render.
        onSubmitEditing: () => this.fields[next]?.current?.focus(),
      };
    return (
      <TaveForm key={opening} flex values={toZoneValues(zone)} schema={zoneSchema} onSubmit={this.submit}>
        {({ options, handleSubmit }) => (
          <>
            <SheetHeader title={title}>
              <TaveButton loading={this.saving.isBusy} onPress={handleSubmit}>
                {zone ? "Save" : "Create"}
              </TaveButton>
            </SheetHeader>
            <KeyboardScrollView>
              <Inputs style={styles.fields} isSending={this.saving.isBusy}>
                <ModalText
                  containerStyle={styles.name}
                  label="Zone name"
                  name="name"
                  placeholder=""
                  options={options}
                  {...leadTo(0)}
                />
                {amounts.map(({ name, label, placeholder }, at) => (
                  <ModalText
                    key={name}
                    ref={this.fields[at]}
                    containerStyle={styles.half}
                    keyboardType="decimal-pad"
                    onBlur={() => options.setFieldTouched(name)}
                    {...{ name, label, placeholder, options }}
                    {...leadTo(at + 1)}
                  />
                ))}
                <ModalDropdown
                  containerStyle={styles.half}
                  label="Zone Enabled"
                  name="enabled"
                  options={options}
                  data={states}
                />
              </Inputs>
            </KeyboardScrollView>
          </>
        )}
      </TaveForm>
    );
  }
}

/**
 * The values are the same 1 and 0 that `toZoneValues` puts into `enabled`, so the current state
 * finds its label.
 */
const states = [
  { label: "Enabled", value: 1 },
  { label: "Disabled", value: 0 },
];

/**
 * Passed only for a new zone: without an answer, sending it again could create a second one, while
 * a change names its zone by ID.
 */
const MAY_EXIST: Message = [
  "No Answer",
  "The back office did not answer. The zone may have been created all the same.",
];

const styles = StyleSheet.create({
  fields: { flexDirection: "row", flexWrap: "wrap", paddingHorizontal: SPACE.M, paddingBottom: 48 },
  name: { width: "100%", marginTop: SPACE.M, paddingHorizontal: SPACE.M },
  half: { width: "50%", marginTop: SPACE.XL, paddingHorizontal: SPACE.M },
});
