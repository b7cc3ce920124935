import { StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { SpacedRow } from "./SpacedRow";

export interface HeaderAction {
  buttonLabel?: string;
  buttonIcon?: string;
  /** What the action is called, for screen readers, where it has no label. */
  buttonName?: string;
  /** It is being done: a tap does nothing meanwhile. */
  isBusy?: boolean;
  onPress?: () => void;
}

/** The title of a card, with what can be done about it at the right. */
export function TransactionHeader(props: HeaderAction & { label: string }) {
  const { label, buttonLabel, buttonIcon, buttonName, isBusy, onPress } = props;
  return (
    <SpacedRow>
      <TaveText role="heading" style={styles.title}>
        {label}
      </TaveText>
      {buttonLabel || buttonIcon ? (
        <Touchable
          room
          aria-label={buttonName}
          aria-busy={isBusy}
          onPress={isBusy ? undefined : onPress}
          style={styles.action}
        >
          {buttonLabel ? <TaveText style={styles.label}>{buttonLabel}</TaveText> : null}
          {isBusy ? (
            <Spinner size={24} color={COLORS.ACCENT} />
          ) : buttonIcon ? (
            <Icon name={buttonIcon} size={24} color={COLORS.ACCENT} />
          ) : null}
        </Touchable>
      ) : null}
    </SpacedRow>
  );
}

const styles = StyleSheet.create({
  title: { flexShrink: 1, fontSize: 24 },
  action: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  label: { fontSize: 18, fontWeight: "500", color: COLORS.ACCENT },
});
