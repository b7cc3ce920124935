import type { FormikProps, FormikValues } from "formik";
import { Component, createRef, type ReactNode } from "react";
import type { ObjectSchema } from "yup";
import { FullModal } from "@/ui/dialogs/FullModal";
import { HeaderPane } from "@/ui/dialogs/HeaderPane";
import { Submission } from "@/ui/dialogs/Submission";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";

interface State<Item> {
  /** Null: a new one. */
  item: Item | null;
  /** Each opening has a form of its own. */
  openings: number;
}

/** A full-screen dialog around the form for one record. Whatever fails, the form keeps what was typed. */
export abstract class FormDialog<Props, Item, Values extends FormikValues> extends Component<Props, State<Item>> {
  private readonly modal = createRef<FullModal>();
  protected readonly saving = new Submission();
  protected readonly removing = new Submission(this);

  override state: State<Item> = { item: null, openings: 0 };

  protected abstract readonly title: string;
  protected schema?(): ObjectSchema<object>;
  protected abstract startValues(item: Item | null): Values;
  /** The dialog's button spins until it has ended. */
  protected abstract submit(values: Values): unknown;
  protected abstract renderFields(form: FormikProps<Values>): ReactNode;
  /** How the frame differs from the usual one. */
  protected frame?(form: FormikProps<Values>): Partial<FullModal["props"]>;

  /** Another device may have changed the record since it was opened: what wasn't touched here stays as it is `now`. */
  protected overNow(now: Item | undefined, values: Values): Values {
    const { item } = this.state;
    return item && now ? new OwnChanges(this.startValues(item)).layOver(this.startValues(now), values) : values;
  }

  open = (item: Item | null = null) => {
    this.saving.abandon();
    this.removing.abandon();
    this.setState(
      ({ openings }) => ({ item, openings: openings + 1 }),
      () => this.modal.current?.open(),
    );
  };

  close = () => this.modal.current?.close();

  override render() {
    const { item, openings } = this.state;
    if (!openings) return null;
    return (
      <TaveForm
        key={openings}
        values={this.startValues(item)}
        schema={this.schema?.()}
        onSubmit={(values) => this.submit(values)}
      >
        {({ options }) => (
          <FullModal ref={this.modal} title={this.title} onPress={options.submitForm} {...this.frame?.(options)}>
            {() => <HeaderPane>{this.renderFields(options)}</HeaderPane>}
          </FullModal>
        )}
      </TaveForm>
    );
  }
}
