import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import { TextLink } from "@/ui/buttons/TextLink";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { Sheet } from "@/ui/dialogs/Sheet";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";

const SPINNER = 64;
/** Most answers come sooner, and need no spinner. */
const SOON = 250;

/**
 * Reads what takes a card's place. While that lasts, a spinner lies over the card: whatever else was opened there would
 * be gone with the answer, and what was typed in it. Who leaves the spinner wants the answer no more.
 */
export class PageOpener extends Component {
  private readonly sheet = createRef<Sheet>();
  private turn = 0;

  private readonly leave = () => {
    this.turn++;
  };

  override componentWillUnmount() {
    this.leave();
  }

  /** `what`: "Ticket". */
  open = async <Page,>(what: string, reading: Promise<Page>, show: (page: Page) => void) => {
    const turn = ++this.turn;
    const timer = setTimeout(() => this.sheet.current?.open(), SOON);
    const page = await reading.catch(() => null);
    clearTimeout(timer);
    if (turn !== this.turn) return;
    this.sheet.current?.close();
    if (page) show(page);
    else showAlert(`${what} Not Loaded`, NOT_REACHED);
  };

  override render() {
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={SPINNER + 2 * SPACE.XL}
        backdropOpacity={0}
        animated={false}
        backdropPressToClose={false} // an impatient second tap on the row lands there
        label="Loading"
        onClosed={this.leave}
        style={styles.sheet}
      >
        <Spinner size={SPINNER} color={COLORS.ACCENT} />
        <TextLink inRow onPress={() => this.sheet.current?.close()}>
          Cancel
        </TextLink>
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({ sheet: { alignItems: "center", gap: SPACE.M, padding: SPACE.XL } });
