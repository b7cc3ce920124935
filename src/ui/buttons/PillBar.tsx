/*
 * Draws a list of labelled choices as a row that scrolls sideways and paints the chosen one in the
 * accent colour. It keeps no choice itself: a tap hands the pill's id to `onChange`, and the look
 * changes once the caller passes a new `value`.
 */
import { ScrollView } from "react-native";
import { ACCENT_COLOR, BLACK, MEDIUM_LINE, WHITE } from "../colors";
import { Center } from "../layout/Center";
import { TOUCH } from "../sizes";
import { WrenText } from "../text/WrenText";

interface Props<Id> {
  data: { id: Id; label: string }[];
  /** The chosen one's id. */
  value: Id;
  onChange: (id: Id) => void;
  /**
   * The more exact padding wins, and `pt` falls back to `p` before `py`: p=8 with py=4 gives 8
   * above and 4 below, while py=4 alone gives 4 on both.
   */
  p?: number;
  px?: number;
  py?: number;
  pt?: number;
}

/** A row of pills, one of them chosen. */
export const PillBar = <Id,>({ data, value, onChange, p, px = p, py = p, pt = p }: Props<Id>) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    role="tablist"
    style={{ flexGrow: 0, flexShrink: 0 }}
    contentContainerStyle={{ paddingHorizontal: px, paddingVertical: py, paddingTop: pt ?? py }}
  >
    {data.map(({ id, label }, index) => {
      // Strict equality, so an id held as an object must be the same object.
      const isChosen = id === value;
      return (
        <Center
          key={String(id)}
          role="tab"
          aria-selected={isChosen}
          height={TOUCH}
          px={16}
          ml={index && 6}
          border={1}
          borderRadius={100}
          borderColor={isChosen ? ACCENT_COLOR : MEDIUM_LINE}
          background={isChosen ? ACCENT_COLOR : WHITE}
          onTouch={() => onChange(id)}
        >
          <WrenText size={14} medium color={isChosen ? WHITE : BLACK}>
            {label}
          </WrenText>
        </Center>
      );
    })}
  </ScrollView>
);
