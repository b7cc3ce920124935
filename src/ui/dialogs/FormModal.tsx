/*
 * Puts a heading and the caller's fields into a scrolling, centred sheet of a set width. The
 * content is passed on as a function, so the sheet decides when `children` runs.
 */
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { KeyboardScrollView } from "../layout/KeyboardScrollView";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { Frame } from "./Frame";
import { Sheet } from "./Sheet";

interface Props {
  title: string;
  onClosed?: () => void;
  /** Called only while it is open. */
  children: () => ReactNode;
}

/** A centred dialog with a title, as high as the few fields under it. */
export class FormModal extends Frame<Props> {
  /**
   * The ref has to be the inherited `sheet`: `open` and `close` of `Frame` act through it, and
   * would silently do nothing if it were left unset.
   */
  override render() {
    const { title, onClosed, children } = this.props;
    return (
      <Sheet ref={this.sheet} anchor="center" width={600} animated={false} label={title} onClosed={onClosed}>
        {() => (
          <KeyboardScrollView contentContainerStyle={styles.content}>
            <TaveText role="heading" style={styles.title}>
              {title}
            </TaveText>
            {children()}
          </KeyboardScrollView>
        )}
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({ content: { padding: SPACE.XXL }, title: { fontSize: 26 } });
