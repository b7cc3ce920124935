import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { logConsole } from "@/backoffice/log";
import { uploadProductImage } from "@/backoffice/products";
import { Picture } from "@/platform/Picture";
import { scalePicture } from "@/platform/photos";
import type { HeldForm } from "@/store/slices/heldForm";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { entryOf } from "@/ui/fields/formState";
import { Spinner } from "@/ui/layout/Spinner";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type Bound, fieldStyles } from "./bound";
import { choosePictureFor } from "./heldForm";

/** No screen shows a product larger. A tablet's photo has four times that, and would take its time on the line. */
const LONGEST_SIDE = 1200;
/** Until the picture host shows what was uploaded. */
const PUBLISHING_MS = 2000;
const PREVIEW = 96;

interface Props extends Bound {
  /** What is to come back if the app ends behind the photo picker. */
  hold: () => HeldForm | null;
  /** A form that is sent meanwhile would go without the new picture. */
  onUploading: (isUploading: boolean) => void;
}

/** A form field for a product's picture, which a photo of the device can replace. A late upload changes nothing. */
export class ProductImageSelector extends Component<Props, { isSpinning: boolean }> {
  override state = { isSpinning: false };
  /** The one upload that counts. */
  private upload: object | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;

  override componentWillUnmount() {
    clearTimeout(this.timer);
    if (this.upload) this.props.onUploading(false);
    this.upload = null;
  }

  private readonly changePicture = async () => {
    if (this.state.isSpinning) return;
    const upload = {};
    this.upload = upload;
    try {
      const photo = await choosePictureFor(this.props.hold());
      if (!photo || this.upload !== upload) return;
      this.setState({ isSpinning: true });
      this.props.onUploading(true);
      const logo = await uploadProductImage(await scalePicture(photo, LONGEST_SIDE));
      if (this.upload !== upload) return;
      this.props.options.setFieldValue(this.props.name, logo);
      this.timer = setTimeout(() => this.setState({ isSpinning: false }), PUBLISHING_MS);
    } catch (failure) {
      logConsole("Couldn't upload a product's picture", failure);
      if (this.upload !== upload) return;
      this.setState({ isSpinning: false });
      showAlert("Error Uploading Image", "We have a problem trying to upload your image, please try again.");
    }
    this.props.onUploading(false);
  };

  override render() {
    const { options, name } = this.props;
    const uri = getObjectImage({ LOGO: entryOf(options.values, name) }, "LOGO", "appicon.png");
    const { isSpinning } = this.state;
    return (
      <View style={[fieldStyles.field, styles.row]}>
        <View style={styles.preview}>
          {isSpinning ? (
            <Spinner color={COLORS.ACCENT} size={32} />
          ) : (
            <Picture uri={uri} width={PREVIEW} height={PREVIEW} />
          )}
        </View>
        <Touchable aria-busy={isSpinning} onPress={this.changePicture} style={styles.area}>
          <TaveText style={styles.text}>Tap to change image +</TaveText>
        </Touchable>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: SPACE.XL },
  preview: {
    width: PREVIEW,
    height: PREVIEW,
    alignItems: "center",
    justifyContent: "center",
    overflow: "hidden",
    borderRadius: RADIUS,
    backgroundColor: COLORS.BACKGROUND,
  },
  area: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderStyle: "dashed",
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
  },
  text: { fontSize: 18, fontWeight: "500", color: COLORS.ACCENT },
});
