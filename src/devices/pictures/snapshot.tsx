import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Dimensions, Pixels } from "@/platform/contracts";
import { snapshots } from "@/platform/snapshots";
import { getStore } from "@/running";
import { addLabelTemp, removeLabelTemp } from "@/store/slices/label";
import { WHITE } from "@/ui/colors";
import { randomString } from "@/values/ids";
import { takeTurns } from "@/values/takeTurns";
import { PrintProblem } from "../printing/printJob";
import { Boundary } from "./Boundary";
import { type Dots, toDots } from "./dots";
import { DotsPerUnit, LoadingPictures } from "./PrintedPicture";

const PATIENCE = 10_000;

interface Layout {
  /** The view may grow so wide, in units of the layout. */
  room: number;
  /** How many dots a unit becomes, given the size that the view has taken. */
  scale: (size: Dimensions) => number;
}

/** One picture at a time, so that the register answers between them. */
const inTurn = takeTurns();

/** A view as a printer's dots. */
export function fetchPrinterImage(view: ReactNode, layout: Layout): Promise<Dots> {
  return inTurn(() => fetchQRCode(view, layout)).then(toDots, (cause) => {
    throw new PrintProblem("its picture could not be made", { cause });
  });
}

/** The picture of any view, drawn by `LabelDraw`. Fails when the view does, and when there is none after 10 s. */
export async function fetchQRCode(view: ReactNode, layout: Layout): Promise<Pixels> {
  const { dispatch } = getStore()!;
  const id = randomString(24);
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    return await new Promise<Pixels>((resolve, reject) => {
      timer = setTimeout(() => reject(new Error("The view did not become a picture")), PATIENCE);
      const component = () => (
        <Boundary onError={reject}>
          <SnapshotFrame {...layout} onPicture={resolve} onError={reject}>
            {view}
          </SnapshotFrame>
        </Boundary>
      );
      dispatch(addLabelTemp({ id, component }));
    });
  } finally {
    clearTimeout(timer);
    dispatch(removeLabelTemp({ id }));
  }
}

interface Props extends Layout {
  onPicture: (pixels: Pixels) => void;
  onError: (failure: unknown) => void;
  children: ReactNode;
}

/**
 * Measures its view, and takes the picture once that is drawn with a pixel for each dot: one that was stretched
 * afterwards would be blurred on a coarse screen.
 */
class SnapshotFrame extends Component<Props, { size?: Dimensions; zoom: number }> {
  private readonly frame = createRef<View>();
  private readonly content = createRef<View>();
  private readonly loading: Promise<void>[] = [];

  override state: { size?: Dimensions; zoom: number } = { zoom: 1 };

  override componentDidMount() {
    this.take().then(this.props.onPicture, this.props.onError);
  }

  private async take(): Promise<Pixels> {
    await Promise.all(this.loading);
    const { width, height } = this.content.current!.getBoundingClientRect();
    if (!width || !height) throw new Error("The view is empty");
    const scale = this.props.scale({ width, height });
    const density = snapshots.density();
    const toUnits = (length: number) => Math.max(1, Math.round(length * scale)) / density;
    const size = { width: toUnits(width), height: toUnits(height) };
    await new Promise<void>((drawn) => this.setState({ size, zoom: scale / density }, drawn));
    return snapshots.take(this.frame.current!);
  }

  override render() {
    const { size, zoom } = this.state;
    return (
      <View ref={this.frame} collapsable={false} style={[styles.frame, size]}>
        <View style={[styles.stage, { width: this.props.room, transform: [{ scale: zoom }] }]}>
          <View ref={this.content} collapsable={false} style={styles.content}>
            <LoadingPictures value={this.loading}>
              <DotsPerUnit value={zoom * snapshots.density()}>{this.props.children}</DotsPerUnit>
            </LoadingPictures>
          </View>
        </View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  frame: { overflow: "hidden", backgroundColor: WHITE },
  stage: { position: "absolute", left: 0, top: 0, alignItems: "flex-start", transformOrigin: "top left" },
  content: { maxWidth: "100%" },
});
