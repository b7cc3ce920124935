import { type ComponentRef, memo, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import AuthorizationModal from "./AuthorizationModal";
import { ManualAuthorizationModal } from "./ManualAuthorizationModal";

interface Props {
  hasCard: boolean;
  /** Gets the id of a card's payment method, or null when it is removed. */
  onChange: (payment: string | null) => void;
}

/** The part of an order's form that holds a card for it. */
export const HeldCardSection = memo(({ hasCard, onChange }: Props) => {
  const reader = useRef<ComponentRef<typeof AuthorizationModal>>(null);
  const keyed = useRef<ManualAuthorizationModal>(null);
  return (
    <>
      <TaveText role="heading" style={styles.heading}>
        Pre-authorize a card for payment
      </TaveText>
      <TaveText style={styles.text}>
        Tap the button below to save a card for future payment. Afterwards, add products to the order and pay off the
        tab at any time.
      </TaveText>
      {hasCard ? (
        <TaveButton remove onPress={() => onChange(null)}>
          Remove Pre-Authorization
        </TaveButton>
      ) : (
        <View style={styles.buttons}>
          <TaveButton flex onPress={() => reader.current?.open()}>
            Pre-authorize card
          </TaveButton>
          <TaveButton flex alt onPress={() => keyed.current?.open()}>
            Manual Card Pre-authorize
          </TaveButton>
        </View>
      )}
      <AuthorizationModal ref={reader} onCard={onChange} />
      <ManualAuthorizationModal ref={keyed} onCard={onChange} />
    </>
  );
});

const styles = StyleSheet.create({
  heading: { marginTop: SPACE.XXL, fontWeight: "500" },
  text: { marginTop: SPACE.XS, marginBottom: SPACE.L, fontSize: 16, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY },
  buttons: { flexDirection: "row", gap: SPACE.L },
});
