import { createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { LocalPicture, PhotoCameraProps, ScalePicture } from "@/platform/contracts";
import { PhotoCamera } from "@/platform/PhotoCamera";
import { choosePicture, scalePicture } from "@/platform/photos";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { BLACK, WHITE } from "@/ui/colors";
import { FormError } from "@/ui/fields/FormError";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dialogStyles, StaffDialog } from "../common/StaffDialog";

export type Photo = Awaited<ReturnType<ScalePicture>>;

interface Props {
  title: string;
  front?: boolean;
  /** How the photo is to be saved. */
  format?: Parameters<ScalePicture>[2];
}

interface State {
  status: Parameters<PhotoCameraProps["onStatus"]>[0] | null;
  error: string | null;
}

/** Enough to read a receipt, and quick to send. */
const LONGEST_SIDE = 1280;

const PROBLEMS = {
  denied: "The camera can't be used. Allow it in this tablet's settings.",
  absent: "This browser has no camera to use. Choose a photo from a file instead.",
};

/** Takes one photo: for a punch, of a receipt, or for a checklist. */
export class CameraModal extends StaffDialog<Props, State> {
  private readonly camera = createRef<{ take(): Promise<LocalPicture> }>();
  private settle = (_photo: Photo | null) => {};

  override state: State = { status: null, error: null };

  /** Resolves with the photo, scaled down; with null when it is left without one. */
  open = () => {
    this.settle(null);
    this.show({ status: null, error: null });
    return new Promise<Photo | null>((resolve) => {
      this.settle = resolve;
    });
  };

  protected override onClosed() {
    this.sending.abandon();
    this.settle(null);
  }

  private keep(take: () => Promise<LocalPicture>) {
    this.sending.run({
      send: async () => scalePicture(await take(), LONGEST_SIDE, this.props.format),
      done: (photo) => {
        this.settle(photo);
        this.close();
      },
      failed: this.fail,
    });
  }

  private readonly fail = () => void this.setState({ error: "That did not give a photo. Please try again." });

  private readonly take = () => this.keep(() => this.camera.current!.take());

  /** Not every browser tells when its file chooser is left, so nothing spins before a file has come. */
  private readonly choose = async () => {
    const chosen = await choosePicture().catch(this.fail);
    if (chosen) this.keep(async () => chosen);
  };

  protected override title = () => this.props.title;

  protected override renderBody() {
    const { status, error } = this.state;
    const problem = status && status !== "ready" ? PROBLEMS[status] : null;
    return (
      <>
        <View style={styles.preview}>
          {problem ? (
            <TaveText style={styles.problem}>{problem}</TaveText>
          ) : (
            <PhotoCamera
              ref={this.camera}
              front={this.props.front ?? false}
              onStatus={(status) => this.setState({ status })}
            />
          )}
        </View>
        <FormError error={error} />
        <View style={dialogStyles.buttons}>
          <TaveButton alt flex onPress={this.close}>
            Cancel
          </TaveButton>
          <TaveButton
            flex
            disabled={status === null || status === "denied"}
            loading={this.sending.isBusy}
            onPress={status === "absent" ? this.choose : this.take}
          >
            {status === "absent" ? "Choose a File" : "Take Photo"}
          </TaveButton>
        </View>
      </>
    );
  }
}

const styles = StyleSheet.create({
  preview: { height: 400, justifyContent: "center", overflow: "hidden", borderRadius: RADIUS, backgroundColor: BLACK },
  problem: { padding: SPACE.XXL, fontSize: 20, fontWeight: "500", textAlign: "center", color: WHITE },
});
