// What stands beside a task's name: the way to answer it, or in a completed run the answer.
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { ChecklistItem, ChecklistItemType } from "@/records/checklists";
import { TextLink } from "@/ui/buttons/TextLink";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { NumberField, TemperatureField } from "./answerFields";

interface Shown {
  item: ChecklistItem;
  /** Null: unanswered. */
  content: string | null;
  onView: () => void;
}

interface Open extends Shown {
  answer: (content: string) => Promise<boolean>;
  onTakePicture: () => void;
}

const choicesOf = ({ OPTIONS }: ChecklistItem) =>
  (OPTIONS ?? []).map(({ ID, NAME }) => ({ label: NAME, value: String(ID) }));
const YES_NO = [
  { label: "Yes", value: "true" },
  { label: "No", value: "false" },
];

/** The fields of SHORT and LONG stand below the name. */
export const CONTROLS: Partial<Record<ChecklistItemType, (props: Open) => ReactNode>> = {
  CHECK: ({ item, content, answer }) => (
    <Touchable
      role="checkbox"
      aria-label={item.NAME}
      aria-checked={content === "checked"}
      onPress={() => answer(content === "checked" ? "unchecked" : "checked")}
      style={styles.check}
    >
      <Check content={content} />
    </Touchable>
  ),
  BOOL: (props) => <Choices {...props} choices={YES_NO} />,
  RATE: (props) => <Choices {...props} choices={choicesOf(props.item)} isInviting={props.content === null} />,
  RADIO: (props) => <Choices {...props} choices={choicesOf(props.item)} isColumn />,
  DROPDOWN: ({ item, content, answer }) => (
    <Dropdown
      placeholder="Select Option"
      items={choicesOf(item)}
      value={content}
      onChange={(value) => answer(value!)}
      style={styles.dropdown}
    />
  ),
  NUM: ({ item, content, answer }) => <NumberField item={item} value={content ?? "0"} onSubmit={answer} />,
  TEMP: ({ item, content, answer }) => <TemperatureField item={item} value={content ?? "0"} onSubmit={answer} />,
  PICTURE: ({ content, onView, onTakePicture }) =>
    content === null ? (
      <TextLink inRow onPress={onTakePicture}>
        Take a Picture
      </TextLink>
    ) : (
      <TextLink inRow onPress={onView}>
        View Image
      </TextLink>
    ),
};

const chosen = ({ item, content }: Shown) => (
  <TaveText style={[styles.choice, styles.accent]}>
    {item.OPTIONS?.find(({ ID }) => ID === Number.parseInt(content ?? "", 10))?.NAME}
  </TaveText>
);

export const ANSWERS: Partial<Record<ChecklistItemType, (props: Shown) => ReactNode>> = {
  CHECK: ({ content }) => (
    <View role="img" aria-label={content === "checked" ? "Done" : "Not done"} style={styles.check}>
      <Check content={content} />
    </View>
  ),
  BOOL: ({ content }) => (
    <TaveText style={[styles.choice, styles.accent]}>{content === "true" ? "Yes" : "No"}</TaveText>
  ),
  RATE: chosen,
  RADIO: chosen,
  DROPDOWN: chosen,
  NUM: ({ item, content }) => <NumberField item={item} value={content ?? ""} />,
  TEMP: ({ item, content }) => <TemperatureField item={item} value={content ?? ""} />,
  PICTURE: ({ onView }) => (
    <TextLink inRow onPress={onView}>
      View Image
    </TextLink>
  ),
};

const Check = ({ content }: { content: string | null }) => (
  <Icon
    name="check-circle"
    solid={content === "checked"}
    size={30}
    color={content === "checked" ? COLORS.ACCENT : COLORS.TEXT_GRAY}
  />
);

interface ChoicesProps extends Open {
  choices: { label: string; value: string }[];
  /** One under the other, each with a round mark. */
  isColumn?: boolean;
  /** All in the accent colour. */
  isInviting?: boolean;
}

const Choices = ({ item, content, answer, choices, isColumn, isInviting }: ChoicesProps) => (
  <View role="radiogroup" aria-label={item.NAME} style={isColumn ? styles.column : styles.row}>
    {choices.map(({ label, value }) => {
      const isChosen = value === content;
      const color = isChosen || isInviting ? COLORS.ACCENT : COLORS.TEXT_DARK_GRAY;
      return (
        <Touchable
          key={value}
          role="radio"
          aria-checked={isChosen}
          onPress={() => answer(value)}
          style={[styles.option, !isColumn && styles.atEnd]}
        >
          {isColumn && <Icon name={isChosen ? "dot-circle" : "circle"} solid={isChosen} size={18} color={color} />}
          <TaveText style={[styles.choice, { color }]}>{label}</TaveText>
        </Touchable>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  check: { width: TOUCH, height: TOUCH, alignItems: "flex-end", justifyContent: "center" },
  dropdown: { width: 180 },
  row: { maxWidth: "60%", flexDirection: "row", flexWrap: "wrap", justifyContent: "flex-end", columnGap: SPACE.M },
  column: { maxWidth: "60%", minWidth: 150 },
  option: { minWidth: TOUCH, minHeight: TOUCH, flexDirection: "row", alignItems: "center", gap: SPACE.S },
  atEnd: { justifyContent: "flex-end" },
  choice: { flexShrink: 1, fontSize: 18, fontWeight: "600" },
  accent: { color: COLORS.ACCENT },
});
