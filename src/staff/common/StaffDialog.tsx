import { createRef, PureComponent, type ReactNode } from "react";
import { StyleSheet } from "react-native";
import { Inputs } from "@/ui/dialogs/Inputs";
import { Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { tell } from "./tellFailure";

/** A dialog that leads to another has been gone for so long when that one opens. */
export const PAUSE_MS = 250;

const STILL_SENDING =
  "This is still being sent, and counts. Do not enter it again, unless you are told that it failed.";

/** A small dialog under its title, as high as its content. Closed it draws nothing, so a form in it starts afresh. */
export abstract class StaffDialog<Props = object, State = object> extends PureComponent<Props, State> {
  private readonly dialog = createRef<TabModal>();
  protected readonly sending = new Submission(this);
  /** Whether a tap beside it closes it. */
  protected readonly closesBeside: boolean = true;

  close = () => this.dialog.current?.close();

  protected abstract title(): string;
  protected abstract renderBody(): ReactNode;

  /** Below the body, and in sight also while that scrolls. */
  protected renderFooter(): ReactNode {
    return null;
  }

  /** The dialogs that it opens itself. They outlast it. */
  protected renderDialogs(): ReactNode {
    return null;
  }

  /** Comes whatever has closed it. */
  protected onClosed(): void {}

  /** For `onClosed`, where a second entry would count, too: who leaves it meanwhile takes nothing back. */
  protected tellStillSending(): void {
    if (this.sending.isBusy) tell([this.title(), STILL_SENDING]);
  }

  /** Opens it on this state. The answer to what an earlier opening has sent closes it no longer. */
  protected show<Key extends keyof State>(state: Pick<State, Key>): void {
    this.sending.abandon();
    this.setState(state, () => this.dialog.current?.open());
  }

  override render() {
    return (
      <>
        <TabModal
          ref={this.dialog}
          height="auto"
          tabs={[{ label: this.title(), value: 0 }]}
          backdropPressToClose={this.closesBeside}
          onClosed={() => this.onClosed()}
        >
          {() => (
            <>
              <DialogBody isBusy={this.sending.isBusy}>{this.renderBody()}</DialogBody>
              {this.renderFooter()}
            </>
          )}
        </TabModal>
        {this.renderDialogs()}
      </>
    );
  }
}

/** Scrolls where the window, or the keyboard, leaves too little room. */
export const DialogBody = ({ children, isBusy }: { children: ReactNode; isBusy?: boolean }) => (
  <KeyboardScrollView style={styles.body} contentContainerStyle={styles.content}>
    <Inputs style={dialogStyles.form} isSending={isBusy}>
      {children}
    </Inputs>
  </KeyboardScrollView>
);

export const dialogStyles = StyleSheet.create({
  footer: { marginTop: SPACE.S, marginHorizontal: SPACE.XL, marginBottom: SPACE.XL },
  /** Of a form: its fields stand apart as everything else in the dialog does. */
  form: { gap: 20 },
  field: { marginTop: 0 },
  buttons: { flexDirection: "row", gap: SPACE.L },
  /** In a row of buttons. */
  button: { paddingHorizontal: SPACE.S },
});

const styles = StyleSheet.create({
  body: { flexGrow: 0 },
  content: { gap: 20, paddingHorizontal: SPACE.XL, paddingTop: SPACE.XS, paddingBottom: SPACE.XS },
});
