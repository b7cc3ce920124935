import { type ComponentProps, type ReactNode, type Ref, type RefObject, useRef } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View } from "react-native";
import type { RawCard } from "@/records/checkout";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { entryOf, type FormState } from "@/ui/fields/formState";
import { ModalText } from "@/ui/fields/ModalText";
import { useHandover } from "@/ui/fields/useHandover";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { maskAmexCard, maskCard } from "@/values/masks";

/** A form's entries for a keyed card, as they stand in the fields. They stay in the form: no store, no log. */
export interface KeyedCard {
  card: string;
  /** "MM/YY". */
  expiry: string;
  cvc: string;
  /** The number is grouped as on an American Express card. */
  amex: boolean;
}

export const NO_CARD: KeyedCard = { card: "", expiry: "", cvc: "", amex: false };

/** What the card processor is given. */
export function toRawCard({ card, expiry, cvc }: KeyedCard): RawCard {
  const [month = "", year = ""] = expiry.split("/");
  return { type: "RawCard", number: card.replaceAll(" ", ""), expMonth: Number(month), expYear: Number(year), cvc };
}

interface Props {
  /** Of a form with the entries of `KeyedCard`. */
  options: FormState;
  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  /** At the right end of the label's row. */
  actionButton?: ReactNode;
  /** Gets the new `amex`, for a dialog that opens as it was left. */
  onSwitch?: (amex: boolean) => void;
  /** One more field beside expiry and security code, which then have short names. */
  children?: ReactNode;
  /** That field. */
  last?: RefObject<ModalText | null>;
  autoFocus?: boolean;
}

/** Number, expiry and security code of a card that is typed in. */
export function KeyedCardFields({ options, label = "Enter Card", onSwitch, children, last, ...header }: Props) {
  const amex = entryOf(options.values, "amex") === true;
  const expiryField = useRef<ModalText>(null);
  const codeField = useRef<ModalText>(null);
  /** Who has typed all of a field types on in the next one. */
  const leadTo = (next: RefObject<ModalText | null> | undefined, length: number) => ({
    onChangeText: (text: string) => void (text.length === length && next?.current?.focus()),
    onSubmitEditing: () => next?.current?.focus(),
    blurOnSubmit: !next,
  });
  // It can be read below the lock, and charged by whoever opens that.
  useHandover(() => {
    for (const field of ["card", "expiry", "cvc"] satisfies (keyof KeyedCard)[]) options.setFieldValue(field, "");
  });
  const switchIssuer = () => {
    // What is sent is what shows: the other grouping may hold a digit less.
    options.setFieldValue("card", (amex ? maskCard : maskAmexCard)(String(entryOf(options.values, "card") ?? "")));
    options.setFieldValue("amex", !amex);
    onSwitch?.(!amex);
  };
  const [expiry, cvc] = children ? ["Expiry", "CVC"] : ["Card Expiration", "Card CVC"];
  return (
    <>
      <ModalText
        {...header}
        {...digits}
        {...leadTo(expiryField, amex ? 17 : 19)}
        name="card"
        options={options}
        label={label}
        type="credit-card"
        mask={{ issuer: amex ? "amex" : "visa-or-mastercard" }}
        placeholder={`Card Number - ${amex ? "xxxx xxxxxx xxxxx" : "xxxx xxxx xxxx xxxx"}`}
        textInputStyle={styles.box}
        leftAccessory={<FieldIcon name="credit-card" />}
        rightAccessory={
          <Touchable room role="switch" aria-label="Amex" aria-checked={amex} onPress={switchIssuer}>
            <TaveText style={[styles.issuer, !amex && styles.chosen]}>Master/Visa</TaveText>
            <TaveText style={[styles.issuer, amex && styles.chosen]}>Amex</TaveText>
          </Touchable>
        }
      />
      <View style={styles.row}>
        <CardDetail
          ref={expiryField}
          name="expiry"
          options={options}
          label={expiry}
          icon="clock"
          pattern="99/99"
          {...leadTo(codeField, 5)}
        />
        <CardDetail
          ref={codeField}
          name="cvc"
          options={options}
          label={cvc}
          icon={children ? "lock" : "key"}
          pattern="9999"
          {...leadTo(last, amex ? 4 : 3)}
        />
        {children}
      </View>
    </>
  );
}

interface DetailProps
  extends Pick<ComponentProps<typeof ModalText>, "onChangeText" | "onSubmitEditing" | "blurOnSubmit"> {
  name: string;
  options: FormState;
  label: string;
  icon: string;
  /** 9 stands for a digit. */
  pattern: string;
  /** Of the row's width. */
  share?: number;
  ref?: Ref<ModalText>;
}

/** A field of the row under the number. */
export const CardDetail = ({ icon, pattern, share = 2, ...field }: DetailProps) => (
  <ModalText
    {...field}
    {...digits}
    hideHeader
    placeholder={field.label}
    mask={{ mask: pattern }}
    containerStyle={{ flex: share }}
    textInputStyle={[styles.box, styles.detail]}
    leftAccessory={<FieldIcon name={icon} />}
  />
);

/** A browser must not offer one customer's card to the next. */
const digits = { keyboardType: "number-pad", autoComplete: "off", autoCorrect: false } as const;

const FieldIcon = ({ name }: { name: string }) => (
  <Icon name={name} size={18} color={COLORS.TEXT_DARK_GRAY} mr={SPACE.M} />
);

const styles = StyleSheet.create({
  box: { height: 60, paddingHorizontal: 20, paddingVertical: 0, overflow: "hidden" },
  // The input reaches this far to the right: with less room, a browser scrolls the box sideways to show all of it.
  detail: { paddingRight: 32 },
  row: { flexDirection: "row", alignItems: "flex-start", gap: 20 },
  issuer: { fontSize: 12, lineHeight: 18, textAlign: "right" },
  chosen: { color: COLORS.ACCENT },
});
