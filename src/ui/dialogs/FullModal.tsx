import type { ReactNode } from "react";
import { type LayoutChangeEvent, StyleSheet, View } from "react-native";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { TaveButton } from "../buttons/TaveButton";
import { Touchable } from "../buttons/Touchable";
import { COLORS } from "../colors";
import { useIsNarrow } from "../layout/windowShape";
import { Shifting } from "../lists/Shifting";
import { SPACE, TOUCH } from "../sizes";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";
import { Frame } from "./Frame";
import { Sheet } from "./Sheet";

interface Props {
  title: string;
  subTitle?: string;
  /** The work of the button; it spins until that has ended, well or not. */
  onPress?: () => unknown;
  buttonText?: string;
  buttonDisabled?: boolean;
  hideButton?: boolean;
  /** Before the button. They make the header compact. */
  extraButtons?: ReactNode;
  coloredHeader?: boolean;
  hideHeader?: boolean;
  height?: number;
  onClose?: () => void;
  children?: ReactNode | (() => ReactNode);
}

/** A sheet over nearly the whole window, with a way back, a large title and a button for its work. */
export class FullModal extends Frame<Props, { buttonsWidth: number }> {
  /** Of the dialog, not of its button: the work goes on while the dialog is closed, and mustn't start twice. */
  private isBusy = false;

  override state = { buttonsWidth: 0 };

  stopLoading = () => this.setBusy(false);

  private readonly work = async () => {
    if (this.isBusy) return;
    this.setBusy(true);
    try {
      await this.props.onPress?.();
    } catch (error) {
      logException("DIALOG_ACTION_FAILED", error, LOG_SEVERITY.error, { title: this.props.title });
    } finally {
      this.setBusy(false);
    }
  };

  private setBusy(isBusy: boolean) {
    this.isBusy = isBusy;
    this.forceUpdate();
  }

  /** The columns beside the title are of one width, which centres it; it gives way only to buttons that need more. */
  private readonly measure = ({ nativeEvent }: LayoutChangeEvent) =>
    this.setState({ buttonsWidth: Math.ceil(nativeEvent.layout.width) });

  override render() {
    const { title, height, onClose, hideHeader, children } = this.props;
    return (
      <Sheet
        ref={this.sheet}
        height={height}
        inset={{ top: 42, bottom: 12, left: 12, right: 12 }}
        backdropOpacity={0.9}
        onClosed={onClose}
        label={title}
      >
        {() => (
          <>
            {!hideHeader && this.renderHeader()}
            {typeof children === "function" ? children() : children}
          </>
        )}
      </Sheet>
    );
  }

  private renderHeader() {
    const { title, subTitle, extraButtons, coloredHeader } = this.props;
    return (
      <Header isColored={coloredHeader}>
        {extraButtons ? (
          <>
            <Icon name="arrow-left" size={24} color={COLORS.TEXT_LIGHT_BLACK} {...arrow} onTouch={this.close} />
            <TaveText style={styles.compactTitle}>{title}</TaveText>
            {subTitle && <TaveText style={styles.compactTitle}>{subTitle}</TaveText>}
          </>
        ) : (
          <>
            <View style={styles.column}>
              <Touchable room onPress={this.close} style={styles.back}>
                <TaveText>Back</TaveText>
              </Touchable>
            </View>
            <View style={styles.middle}>
              <Title>{title}</Title>
              {subTitle && <TaveText style={styles.subTitle}>{subTitle}</TaveText>}
            </View>
          </>
        )}
        <View style={[styles.column, styles.end, { minWidth: Math.max(this.state.buttonsWidth, COLUMN) }]}>
          <View onLayout={this.measure} style={styles.buttons}>
            {extraButtons}
            {!this.props.hideButton && this.renderButton()}
          </View>
        </View>
      </Header>
    );
  }

  private renderButton() {
    const { buttonText = "Save", buttonDisabled } = this.props;
    return (
      <Shifting>
        {[
          <TaveButton
            key={buttonText} // news may have made another of it
            loading={this.isBusy}
            disabled={buttonDisabled}
            onPress={this.work}
            containerStyle={styles.button}
          >
            {buttonText}
          </TaveButton>,
        ]}
      </Shifting>
    );
  }
}

const Header = ({ isColored, children }: { isColored?: boolean; children: ReactNode }) => (
  <View style={[styles.header, useIsNarrow() && styles.narrow, isColored && styles.colored]}>{children}</View>
);

const Title = ({ children }: { children: string }) => (
  <TaveText numberOfLines={2} style={[styles.title, useIsNarrow() && styles.smallTitle]}>
    {children}
  </TaveText>
);

/** The room that a finger needs lies around the glyph, and 20 before the title. */
const arrow = { width: TOUCH, height: TOUCH, ml: -10, mr: 10 };

const COLUMN = 64;

const styles = StyleSheet.create({
  header: { flexDirection: "row", alignItems: "center", paddingVertical: 32, paddingHorizontal: 48 },
  narrow: { paddingHorizontal: SPACE.L },
  colored: { backgroundColor: COLORS.NON_ACTIVE },
  column: { flex: 1, minWidth: COLUMN },
  middle: { flexShrink: 1, paddingHorizontal: SPACE.XL },
  end: { flexDirection: "row", justifyContent: "flex-end" },
  buttons: { flexDirection: "row", alignItems: "center" },
  back: { alignSelf: "flex-start" },
  title: { fontSize: 36, textAlign: "center" },
  smallTitle: { fontSize: 26 },
  subTitle: { lineHeight: 48, textAlign: "center" },
  compactTitle: { flexShrink: 1, marginRight: SPACE.L, fontSize: 32, lineHeight: 48, textAlign: "center" },
  button: { minWidth: 200, paddingHorizontal: SPACE.XL },
});
