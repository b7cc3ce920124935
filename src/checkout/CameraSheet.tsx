/*
 * Fills a modal with a live camera picture and lays a white frame over its middle to aim by. The
 * owner opens and closes it through a ref, and both calls go straight on to the modal. The picture
 * itself comes from the owner: `children` is called with the chosen camera and a way to draw a
 * problem.
 */
import { Component, createRef, type ReactElement } from "react";
import { StyleSheet, View } from "react-native";
import { renderProblem } from "@/register/scanner/BarcodeScreen";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { RADIUS } from "@/ui/sizes";

interface Props {
  title: string;
  /** Of the frame that shows where to hold it. */
  width: number;
  onClose?: () => void;
  /** The camera runs only while the sheet is open. */
  children: (camera: { front: boolean; renderProblem: typeof renderProblem }) => ReactElement;
}

/** What the camera sees, over the whole window. */
export class CameraSheet extends Component<Props, { front: boolean }> {
  private readonly modal = createRef<FullModal>();
  override state = { front: false };

  /**
   * Before the sheet is mounted the ref is empty, and the call does nothing.
   */
  open = () => this.modal.current?.open();
  close = () => this.modal.current?.close();

  override render() {
    const { title, width, onClose, children } = this.props;
    const { front } = this.state;
    // The choice is kept in this component and not in the modal's content, so the next opening
    // starts with the camera used last.
    const flip = () => this.setState({ front: !front });
    return (
      <FullModal ref={this.modal} title={title} buttonText="Flip Camera" onPress={flip} onClose={onClose}>
        {() => (
          <View style={styles.preview}>
            {children({ front, renderProblem })}
            <View style={styles.finder} pointerEvents="none">
              <View style={[styles.frame, { width }]} />
            </View>
          </View>
        )}
      </FullModal>
    );
  }
}

const styles = StyleSheet.create({
  preview: { flex: 1, overflow: "hidden", backgroundColor: COLORS.TEXT_BLACK },
  finder: { ...StyleSheet.absoluteFill, alignItems: "center", justifyContent: "center" },
  frame: { height: 280, borderWidth: 4, borderRadius: RADIUS, borderColor: "white" },
});
