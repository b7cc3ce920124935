/*
 * Takes a name for an order and, if it was opened with a patron's ID, saves the name to that
 * patron first. open resets what the last customer left, submit decides whether a request is
 * needed, and both ways meet in finish, which hands the name over only while the sheet is still
 * open.
 */
import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import { changePatron } from "@/backoffice/patrons";
import type { Patron } from "@/records/customers";
import { Sheet } from "@/ui/dialogs/Sheet";
import { Submission } from "@/ui/dialogs/Submission";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { NO_NAME } from "../order";
import { column, Illustration, LargeButton, Title } from "../parts";

const TITLE = "Please enter a name for the order!";

interface Props {
  /** Gets the patron who has been given that name, if one has. */
  onSubmit: (name: string, patron: Patron | null) => void;
}

/** Asks for the name that the order is called by. */
export class NameOnlyModal extends Component<Props, { name: string }> {
  override state = { name: "" };
  private readonly sheet = createRef<Sheet>();
  private readonly field = createRef<ModalText>();
  private readonly renaming = new Submission(this);
  /**
   * Set by open for each use. Null means that the name is for the order alone and nothing is
   * saved.
   */
  private patronId: number | null = null;

  override componentWillUnmount() {
    this.renaming.abandon();
  }

  /** With a patron who has no name yet, it becomes theirs. */
  open = (patronId?: number | null) => {
    this.patronId = patronId ?? null;
    // A rename from an earlier opening must not carry over to the customer who is here now.
    this.renaming.abandon();
    this.setState({ name: "" });
    this.sheet.current?.open();
    focusSoon(this.field, 250);
  };

  close = () => this.sheet.current?.close();

  private readonly submit = () => {
    const { patronId } = this;
    const { name } = this.state;
    // Trimming serves this check alone: "   " is refused, but " Ada " is passed on as it was
    // typed.
    if (!name.trim()) return this.field.current?.setError(NO_NAME);
    // Without a patron there is nothing to save, so the order can go on at once.
    if (!patronId) return this.finish(name, null);
    this.renaming.run({
      send: () => changePatron(patronId, { FULL_NAME: name }),
      done: (patron) => this.finish(name, patron),
      // The sheet stays open with the name still in it, so pressing Enter sends the same change
      // again.
      failed: () => void this.field.current?.setError("We couldn't save your name. Please try again."),
    });
  };

  private finish(name: string, patron: Patron | null) {
    // Someone who closed the sheet during the request has changed their mind, so a late answer
    // must not begin an order. The check has to come before close, which would make it fail each
    // time.
    if (!this.sheet.current?.isOpen()) return;
    this.close();
    this.props.onSubmit(name, patron);
  }

  private readonly type = (name: string) => {
    // An error about the old text would be out of place as soon as the name changes.
    this.field.current?.clearError();
    this.setState({ name });
  };

  override render() {
    return (
      <Sheet ref={this.sheet} anchor="center" width={900} height={500} animated={false} label={TITLE}>
        {() => (
          <KeyboardScrollView contentContainerStyle={styles.content}>
            <Title>{TITLE}</Title>
            <Illustration source={require("../../../assets/images/empty/patron.png")} />
            <ModalText
              ref={this.field}
              large
              hideHeader
              label="Name"
              placeholder="Name"
              autoCorrect={false}
              autoComplete="off"
              returnKeyType="done"
              value={this.state.name}
              onChangeText={this.type}
              onSubmitEditing={this.submit}
            />
            <LargeButton loading={this.renaming.isBusy} onPress={this.submit}>
              Enter
            </LargeButton>
          </KeyboardScrollView>
        )}
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({
  content: { ...column(720), flexGrow: 1, gap: SPACE.M, paddingVertical: SPACE.XL },
});
