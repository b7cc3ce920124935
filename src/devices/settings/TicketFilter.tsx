import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import { typesInUse } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import type { MenuState } from "@/store/slices/menu";
import { COLORS } from "@/ui/colors";
import { ChoiceList, type Chosen } from "@/ui/fields/ChoiceList";
import { toChoices } from "@/ui/fields/choices";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { modifierChoices } from "./modifierChoices";

const filters = {
  category: {
    description: "Select the menu categories you want to print. Only the categories selected will print on tickets.",
    label: "Select Category(s)",
    all: "All Categories",
    choices: ({ categories }: MenuState) => toChoices(categories),
  },
  modifier: {
    description: "Select the menu modifiers you want to print. Only the modifiers selected will print on tickets.",
    label: "Select Modifier(s)",
    all: "All Modifiers",
    choices: ({ products }: MenuState) => modifierChoices(products),
  },
  "order type": {
    description:
      "Select the menu order platforms you want to print. Only orders from the platforms selected will print on tickets.",
    label: "Select Platform(s)",
    all: "All Order Types",
    choices: ({ orderTypes }: MenuState) => toChoices(typesInUse(orderTypes)),
  },
};

interface Props {
  by: keyof typeof filters;
  chosen: Chosen;
  onChange: (chosen: Chosen) => void;
}

/** One filter of a legacy printer or a label printer. */
export function TicketFilter({ by, chosen, onChange }: Props) {
  const menu = useSelector((state: RootState) => state.menu);
  const { description, choices, ...texts } = filters[by];
  return (
    <FormBlock title={`Print tickets - by ${by}`} description={description}>
      <ChoiceList {...texts} choices={choices(menu)} chosen={chosen} onChange={(change) => onChange(change(chosen))} />
    </FormBlock>
  );
}

/** Controls below a bold title. */
export const FormBlock = (props: { title: string; description?: string; children: ReactNode }) => (
  <View style={styles.block}>
    <View style={styles.head}>
      <TaveText style={styles.title}>{props.title}</TaveText>
      {props.description ? <TaveText style={styles.description}>{props.description}</TaveText> : null}
    </View>
    {props.children}
  </View>
);

const styles = StyleSheet.create({
  block: { marginBottom: SPACE.XXL },
  head: { marginBottom: SPACE.M },
  title: { fontSize: 18 },
  description: { fontSize: 14, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY },
});
