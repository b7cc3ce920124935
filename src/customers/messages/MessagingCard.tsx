/*
 * Draws one customer's thread out of the texts of all customers, with a field for the answer below
 * it. The component keeps neither the draft nor the sending state: typing and sending go up
 * through the callbacks and come back as props. The texts are turned newest first for an inverted
 * list, which puts the newest at the bottom, next to the field.
 */
import { memo, useMemo } from "react";
import { FlatList, StyleSheet, View } from "react-native";
import type { SupportText } from "@/records/shop";
import { TextLink } from "@/ui/buttons/TextLink";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, PILL_WHITE, WHITE } from "@/ui/colors";
import { MaskedInput } from "@/ui/fields/MaskedInput";
import { Spinner } from "@/ui/layout/Spinner";
import { useKeyboard } from "@/ui/layout/useKeyboard";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { getFormattedPhone } from "@/values/phone";
import { withoutControls } from "@/values/text";
import { describeDay } from "./threads";

interface Props {
  /**
   * Compared strictly with each text's PHONE, so it must be a string in the same stored form.
   */
  phone: string;
  /** Everybody's. */
  texts: SupportText[];
  draft: string;
  /**
   * Changes only the look of the button. The button and the keyboard's send key still call onSend,
   * so the owner has to turn away a second send.
   */
  isSending: boolean;
  onType: (draft: string) => void;
  onSend: () => void;
  onBack: () => void;
}

const PLACEHOLDER = "Enter message to send to customer";

/** The conversation with one customer. A text that was sent shows once the back office tells of it. */
export function MessagingCard({ phone, texts, draft, isSending, onType, onSend, onBack }: Props) {
  // filter makes a new array, so reverse leaves the texts in the props as they were. Texts 1, 2, 3
  // become 3, 2, 1; the inverted list draws 3 lowest, and at(-1) takes the header's name from text
  // 1. Without any texts the name stays blank.
  const latestFirst = useMemo(() => texts.filter(({ PHONE }) => PHONE === phone).reverse(), [texts, phone]);
  // The keyboard's height becomes padding under the card, which keeps the field above the
  // keyboard.
  const keyboard = useKeyboard();
  return (
    <View style={[styles.card, { paddingBottom: keyboard.height }]}>
      <View style={styles.header}>
        <TextLink inRow onPress={onBack}>
          Back
        </TextLink>
        <TaveText role="heading" numberOfLines={2} style={styles.name}>
          {latestFirst.at(-1)?.NAME}
        </TaveText>
        <TaveText style={styles.phone}>{getFormattedPhone(phone)}</TaveText>
      </View>
      <FlatList
        inverted
        data={latestFirst}
        keyExtractor={keyOf}
        renderItem={renderText}
        windowSize={5}
        contentContainerStyle={styles.texts}
      />
      <View style={styles.footer}>
        <MaskedInput
          aria-label={PLACEHOLDER}
          placeholder={PLACEHOLDER}
          value={draft}
          onChangeText={onType}
          onSubmitEditing={onSend}
          blurOnSubmit={false}
          returnKeyType="send"
          style={styles.input}
        />
        <Touchable aria-label="Send" aria-busy={isSending} onPress={onSend} style={styles.send}>
          {isSending ? <Spinner color={WHITE} /> : <Icon name="arrow-up" size={20} color={WHITE} />}
        </Touchable>
      </View>
    </View>
  );
}

/**
 * Defined outside the component, like renderText, so that the list gets the same functions at
 * every keystroke. Keys must be strings, hence the conversion.
 */
const keyOf = ({ ID }: SupportText) => String(ID);
/**
 * Spreading the text into props lets memo compare its fields one by one: an equal text that
 * arrives as a new object isn't drawn again.
 */
const renderText = ({ item }: { item: SupportText }) => <Bubble {...item} />;

const Bubble = memo(function Bubble({ CONTENT, DATE_CREATED, USER_TEXT }: SupportText) {
  // Number lets 1 and "1" both mean the customer. Anything else, null and undefined included, is
  // drawn on our side.
  const isTheirs = Number(USER_TEXT) === 1;
  return (
    <View style={[styles.text, !isTheirs && styles.ours]}>
      <TaveText style={styles.day}>
        {describeDay(DATE_CREATED)} <TaveText style={styles.time}>{dayjs(DATE_CREATED).format("h:mm A")}</TaveText>
      </TaveText>
      <View style={styles.line}>
        {isTheirs && <Icon name="user-circle" solid size={24} color={COLORS.TEXT_GRAY} />}
        <View style={[styles.bubble, !isTheirs && styles.ourBubble]}>
          <TaveText style={[styles.content, !isTheirs && styles.white]}>{withoutControls(CONTENT ?? "")}</TaveText>
        </View>
      </View>
    </View>
  );
});

/**
 * Side of the round button. Half of it, 26, is the radius of both the button and the field, so
 * their ends match.
 */
const SEND = 52;

const styles = StyleSheet.create({
  card: { flex: 1, alignSelf: "stretch" },
  header: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    padding: SPACE.XL,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  name: { flex: 1, textAlign: "center" },
  phone: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  texts: { paddingHorizontal: SPACE.XL },
  text: { alignItems: "flex-start", gap: SPACE.XS, paddingVertical: SPACE.M },
  ours: { alignItems: "flex-end" },
  day: { fontSize: 14 },
  time: { fontSize: 12, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  line: { maxWidth: "75%", flexDirection: "row", alignItems: "flex-end", gap: SPACE.S },
  bubble: {
    flexShrink: 1,
    paddingVertical: SPACE.M,
    paddingHorizontal: SPACE.L,
    borderRadius: 20,
    backgroundColor: PILL_WHITE,
  },
  ourBubble: { backgroundColor: COLORS.ACCENT },
  content: { fontSize: 18, fontWeight: "400" },
  white: { color: WHITE },
  footer: { flexDirection: "row", gap: SPACE.M, padding: SPACE.L, borderTopWidth: 1, borderColor: COLORS.BORDER },
  input: {
    flex: 1,
    paddingHorizontal: SPACE.XL,
    borderRadius: SEND / 2,
    fontSize: 18,
    backgroundColor: COLORS.BACKGROUND,
  },
  send: {
    width: SEND,
    height: SEND,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: SEND / 2,
    backgroundColor: COLORS.ACCENT,
  },
});
