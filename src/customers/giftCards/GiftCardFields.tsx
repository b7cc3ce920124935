/*
 * Lays out the form for selling a gift card: recipient, card numbers, note, amount, send time and
 * picture. It holds no state of its own: values and problems come in as props, and each edit goes
 * out through `onChange` as a partial form that the parent merges. Most text fields are wired
 * through one shared `options` object, while amounts, card numbers and pictures call `onChange`
 * themselves. After a submit that found a problem, `found` decides which field is brought into
 * view.
 */
import { ScrollView, StyleSheet, View } from "react-native";
import { afterPress } from "@/platform/press";
import type { Cents } from "@/records/common";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TextLink } from "@/ui/buttons/TextLink";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ModalElement } from "@/ui/fields/ModalElement";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Reveal } from "@/ui/layout/Reveal";
import { ModalDatePicker } from "@/ui/pickers/ModalDatePicker";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { decimalToDollars, toDollars } from "@/values/money";
import { GiftCardPicture } from "./GiftCardPicture";
import type { GiftCardForm, Problems } from "./giftCardForm";

/** The first field that the last submit found wrong: it may be out of sight. */
export interface Found {
  /**
   * Compared with the names given to `reveal`; a name without a `reveal` call below would never be
   * scrolled to.
   */
  field: string;
  /** Which submit that was. */
  check: number;
}

interface Props {
  /**
   * `amount` is the number that counts, and `customAmount` is only the text in its box. A preset
   * sets the first and empties the second; typing sets both, so a typed amount that equals a
   * preset lights up that preset's button too.
   */
  form: GiftCardForm;
  /**
   * Empty until the first submit, since DigitalCardModal passes `{}` before that.
   */
  problems: Problems;
  found: Found | null;
  /**
   * Each amount is also the key of its button, so no amount may occur twice.
   */
  presets: Cents[];
  /** The keys of the location's own card pictures. */
  pictures: string[];
  /** No patron has the recipient's phone number. */
  asksName: boolean;
  /**
   * Takes only the fields that change. Which keys are present matters: DigitalCardModal looks the
   * patron up again whenever `phone` is among them.
   */
  onChange: (fields: Partial<GiftCardForm>) => void;
  /**
   * Called on the return key and after the field loses focus, so it also comes when nothing was
   * typed.
   */
  onLeaveEntry: () => void;
  /** Null: no cards can be scanned. */
  onScan: (() => void) | null;
}

/** The fields of a gift card that is being sold. */
export function GiftCardFields(props: Props) {
  const { form, problems, found, presets, pictures, asksName, onChange, onLeaveEntry, onScan } = props;
  // The shape that the field components read their value and error from. `problems` stands in for
  // `touched` as well, so a field with a problem counts as touched even if nobody has been in it.
  const options = {
    values: form,
    errors: problems,
    touched: problems,
    // Turns a named edit into a partial form: `setFieldValue("note", "Hi")` becomes `onChange({
    // note: "Hi" })`.
    setFieldValue: (name: string, value: unknown) => onChange({ [name]: value }),
  };
  // Spread first into each field, so that a prop written after it wins.
  const field = (name: keyof GiftCardForm) => ({
    name,
    options,
    containerStyle: styles.field,
    labelStyle: styles.label,
  });
  // The key is the number of the submit. If the same field is wrong twice, `check` goes from 1 to
  // 2, React mounts a new `Reveal`, and the field is brought into view again; with a fixed key the
  // second submit would change nothing.
  const reveal = (name: keyof Problems) => found?.field === name && <Reveal key={found.check} />;
  const link = (text: string, onPress: () => void) => (
    <TextLink inRow onPress={onPress}>
      {text}
    </TextLink>
  );
  return (
    <KeyboardScrollView contentContainerStyle={styles.form}>
      <View style={styles.row}>
        <ModalText {...field("phone")} flex phone label="Recipient Phone (optional)" placeholder="(415) 555-0123" />
        <ModalText
          {...field("email")}
          flex
          label="Recipient Email (optional)"
          placeholder="sam@example.com"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
        />
      </View>
      {reveal("phone")}
      {reveal("email")}
      {asksName && <ModalText {...field("name")} label="Recipient Name" placeholder="The name of the recipient." />}
      {reveal("name")}
      <ModalText
        {...field("entry")}
        label="Gift Card Numbers (optional)"
        placeholder="1234 3456 5678 "
        autoComplete="off"
        autoCorrect={false}
        autoCapitalize="none"
        actionButton={onScan && link("Scan Card", onScan)}
        blurOnSubmit={false}
        onBlur={() => afterPress(onLeaveEntry)} // the list that grows moves what lies below
        onSubmitEditing={onLeaveEntry}
      />
      {reveal("entry")}
      <Numbers numbers={form.numbers} onChange={(numbers) => onChange({ numbers })} />
      <ModalText {...field("note")} label="Gift Card Note" placeholder="Small note to send with giftcard." />
      {reveal("note")}

      <ModalElement {...field("amount")} simple label="Amount" textInputStyle={styles.amounts}>
        {presets.map((amount) => (
          <TaveButton
            key={amount}
            alt={amount !== form.amount}
            onPress={() => onChange({ amount, customAmount: "" })}
            containerStyle={styles.preset}
          >
            {toDollars(amount, true)}
          </TaveButton>
        ))}
        <ModalText
          dollars
          hideHeader
          label="Custom amount"
          placeholder="Enter custom amount"
          containerStyle={styles.custom}
          textInputStyle={styles.customBox}
          value={form.customAmount}
          onChangeText={(customAmount) => onChange({ customAmount, amount: decimalToDollars(customAmount) })}
        />
      </ModalElement>
      {reveal("amount")}
      <ModalDatePicker
        {...field("scheduled")}
        label="Scheduled Send"
        title="Scheduled Send"
        time="datetime"
        minuteInterval={15}
        placeholder="ASAP"
        actionButton={link("Clear", () => onChange({ scheduled: null }))}
      />
      {reveal("scheduled")}
      <ScrollView horizontal role="radiogroup" contentContainerStyle={styles.pictures}>
        {pictures.map((logo, place) => (
          <Touchable
            key={logo}
            role="radio"
            aria-label={`Card picture ${place + 1}`}
            aria-checked={logo === form.logo}
            onPress={() => onChange({ logo })}
            style={[styles.picture, logo === form.logo && styles.chosen]}
          >
            <GiftCardPicture logo={logo} width={176} />
          </Touchable>
        ))}
      </ScrollView>
    </KeyboardScrollView>
  );
}

/**
 * The numbers that are listed so far, each with a button to remove it. The number itself is the
 * React key and also what removal filters by, so the list must hold no duplicates; the parent adds
 * through `withNumbers`. Removal hands over a new array and leaves the old one as it was.
 */
const Numbers = ({ numbers, onChange }: { numbers: string[]; onChange: (numbers: string[]) => void }) => (
  <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.numbers}>
    {numbers.map((number) => (
      <View key={number} style={styles.number}>
        <TaveText style={styles.digits}>{number}</TaveText>
        <Icon
          name="trash-alt"
          label={`Remove ${number}`}
          size={18}
          color={COLORS.TICKET_BACK}
          width={TOUCH}
          height={TOUCH}
          onTouch={() => onChange(numbers.filter((other) => other !== number))}
        />
      </View>
    ))}
  </ScrollView>
);

/**
 * Four presets of 30% would need 120% of the width, so at most three share a row, and `flexGrow`
 * stretches them to fill it. Each picture always has its border, transparent until chosen, so that
 * choosing one moves nothing. Its radius is 5 larger than the picture's because padding 2 and
 * border 3 lie between the two curves.
 */
const styles = StyleSheet.create({
  form: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  row: { flexDirection: "row", gap: SPACE.L },
  field: { marginTop: SPACE.L },
  label: { fontSize: 18 },
  numbers: { flexGrow: 0, maxHeight: 300 },
  number: { flexDirection: "row", alignItems: "center", borderBottomWidth: 1, borderColor: COLORS.BORDER },
  digits: { flex: 1, paddingLeft: SPACE.XXL, fontSize: 18, fontWeight: "500" },
  amounts: { flexWrap: "wrap", gap: SPACE.L },
  preset: { flexGrow: 1, flexBasis: "30%", paddingHorizontal: 0 },
  custom: { width: "100%" },
  customBox: { marginTop: 0 },
  pictures: { gap: SPACE.L, paddingTop: SPACE.XL },
  picture: { padding: 2, borderWidth: 3, borderRadius: RADIUS + 5, borderColor: "transparent" },
  chosen: { borderColor: COLORS.ACCENT },
});
