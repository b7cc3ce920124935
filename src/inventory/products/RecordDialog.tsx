/*
 * Runs the dialog in which a record is created, edited or deleted, while the subclass supplies the
 * texts, the schema, the fields and the requests. `open` puts the record into the state, the form
 * starts from `valuesOf`, and submitting or a confirmed deletion goes through `run`. That closes
 * the dialog when the request is done; after a failure it reloads and picks the message. Whether
 * `record` is null decides between creating and editing throughout.
 */
import type { FormikProps, FormikValues } from "formik";
import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { ObjectSchema } from "yup";
import { isRefusal } from "@/backoffice/transport";
import type { Product } from "@/records/menu";
import type { WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Inputs } from "@/ui/dialogs/Inputs";
import { Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { TaveForm } from "@/ui/fields/TaveForm";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { refused } from "../common/messages";
import { Pair, tightButton } from "../common/parts";

interface Props extends WithActions {
  product: Product;
}

/**
 * `noun` begins the titles of the failure messages, as in "Rule Not Saved"; `remove` labels the
 * delete button and also heads the confirmation.
 */
type RecordTexts = Record<"noun" | "add" | "edit" | "create" | "save" | "remove" | "question", string>;

/** Makes, changes or deletes something that belongs to a counted product. */
export abstract class RecordDialog<Held, Values extends FormikValues> extends Component<
  Props,
  { record: Held | null; opening: number }
> {
  private readonly modal = createRef<TabModal>();
  private readonly question = createRef<ConfirmModal>();
  /**
   * Two submissions, so that the save button and the delete button each show their own progress.
   */
  private readonly saving = new Submission(this);
  private readonly deleting = new Submission(this);

  override state = { record: null as Held | null, opening: 0 };

  protected abstract readonly texts: RecordTexts;
  protected abstract readonly schema: ObjectSchema<object>;
  /**
   * Null asks for the starting values of a new record. It is called while rendering, so it must
   * not have side effects.
   */
  protected abstract valuesOf(record: Held | null): Values;
  /**
   * Has to reject when the request fails, since that is how `run` learns of it.
   */
  protected abstract save(record: Held | null, values: Values): Promise<void>;
  protected abstract remove(record: Held): Promise<void>;
  protected abstract renderFields(options: FormikProps<Values>): ReactNode;

  /** Without a record: for a new one. */
  open = (record: Held | null = null) => {
    this.saving.abandon();
    this.deleting.abandon();
    // `opening` is the form's key: a new number mounts a new form, which takes its values afresh.
    // Without it, opening the same record again could show what was typed the last time.
    this.setState({ record, opening: this.state.opening + 1 });
    this.modal.current?.open();
  };

  private run(submission: Submission, send: () => Promise<void>, title: string) {
    return submission.run({
      send,
      done: () => this.modal.current?.close(),
      // Both kinds of failure start the reload. It isn't awaited, and its own failure goes to
      // `ignore`, so the message neither waits for it nor gets lost with it.
      failed: (failure) => {
        // No event tells of these records: only a reload shows what a lost reply, or another device, has done.
        this.props.actions.catchUp().catch(ignore);
        // A refusal is a definite no. After other failures the outcome is unknown, and the text
        // asks for a look at the list because a blind second try could do the thing twice.
        if (isRefusal(failure)) return refused(title);
        return [
          "No Answer",
          "The back office did not answer, but it may have been done. Check the list before you try again.",
        ];
      },
    });
  }

  private readonly submit = (values: Values) =>
    this.run(this.saving, () => this.save(this.state.record, values), `${this.texts.noun} Not Saved`);

  private readonly askToRemove = async () => {
    // Kept before the wait, so the deletion goes to the record that the question was about. It
    // can't be null here, as the button is drawn just for an existing record.
    const record = this.state.record!;
    // A falsy answer ends it here, and nothing is sent.
    if (await this.question.current?.open()) {
      await this.run(this.deleting, () => this.remove(record), `${this.texts.noun} Not Deleted`);
    }
  };

  override render() {
    const { record, opening } = this.state;
    const { add, edit, create, save, remove, question } = this.texts;
    return (
      <TabModal ref={this.modal} height="auto" tabs={[{ label: record ? edit : add, value: 0 }]}>
        {() => (
          <KeyboardScrollView contentContainerStyle={styles.form}>
            <TaveForm key={opening} values={this.valuesOf(record)} schema={this.schema} onSubmit={this.submit}>
              {({ options, handleSubmit }) => (
                <>
                  <Inputs isSending={this.saving.isBusy}>{this.renderFields(options)}</Inputs>
                  <View style={styles.buttons}>
                    <Pair>
                      {record !== null && (
                        <TaveButton
                          remove
                          flex
                          containerStyle={tightButton}
                          loading={this.deleting.isBusy}
                          onPress={this.askToRemove}
                        >
                          {remove}
                        </TaveButton>
                      )}
                      <TaveButton flex containerStyle={tightButton} loading={this.saving.isBusy} onPress={handleSubmit}>
                        {record ? save : create}
                      </TaveButton>
                    </Pair>
                  </View>
                </>
              )}
            </TaveForm>
            <ConfirmModal ref={this.question} title={remove} message={question} />
          </KeyboardScrollView>
        )}
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  form: { marginTop: -SPACE.L, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  buttons: { marginTop: SPACE.XXL },
});
