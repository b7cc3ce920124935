import type { FormikProps, FormikValues } from "formik";
import { Component, createRef, type ReactNode } from "react";
import type { ObjectSchema } from "yup";
import { fieldStyles } from "@/menu/fields/bound";
import type { Ingredient } from "@/records/stock";
import { getStore } from "@/running";
import { hearOfIngredient } from "@/store/actions/stock/stock";
import { FullModal } from "@/ui/dialogs/FullModal";
import { HeaderPane } from "@/ui/dialogs/HeaderPane";
import { Inputs } from "@/ui/dialogs/Inputs";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import type { FormState } from "@/ui/fields/formState";
import { ModalText } from "@/ui/fields/ModalText";
import { PinField } from "@/ui/fields/PinField";
import { TaveForm } from "@/ui/fields/TaveForm";
import { MAY_BE_BOOKED } from "../common/messages";

/** A form that adds to one ingredient's stock, or takes from it. After a failure it stays open with its entries. */
export abstract class IngredientDialog<Values extends FormikValues, Props = object> extends Component<
  Props,
  { ingredient: Ingredient | null; opening: number }
> {
  private readonly modal = createRef<FullModal>();
  private readonly form = createRef<TaveForm<Values>>();
  protected readonly sending = new Submission(this);

  override state = { ingredient: null as Ingredient | null, opening: 0 };

  /** Of the header's button. Null: the form has its own. */
  protected abstract readonly buttonText: string | null;
  protected abstract valuesOf(ingredient: Ingredient): Values;
  protected abstract schemaOf(ingredient: Ingredient): ObjectSchema<object>;
  protected abstract send(ingredient: Ingredient, values: Values): Promise<unknown>;
  protected abstract explain(refusal: unknown, ingredient: Ingredient): Message;
  protected abstract renderFields(ingredient: Ingredient, options: FormikProps<Values>): ReactNode;

  protected show(ingredient: Ingredient) {
    this.sending.abandon();
    this.setState({ ingredient, opening: this.state.opening + 1 });
    this.modal.current?.open();
  }

  private readonly submit = (values: Values) => {
    const ingredient = this.state.ingredient!;
    return this.sending.run({
      send: async () => {
        await this.send(ingredient, values);
        await getStore()!.dispatch(hearOfIngredient(ingredient.ID));
      },
      done: () => this.modal.current?.close(),
      failed: (refusal) => this.explain(refusal, ingredient),
      unanswered: MAY_BE_BOOKED,
    });
  };

  override render() {
    const { ingredient, opening } = this.state;
    return (
      <FullModal
        ref={this.modal}
        title={ingredient?.NAME ?? ""}
        coloredHeader
        hideButton={!this.buttonText}
        buttonText={this.buttonText ?? undefined}
        onPress={() => this.form.current?.submit()}
      >
        {() =>
          ingredient && (
            <HeaderPane>
              <TaveForm
                key={opening}
                ref={this.form}
                values={this.valuesOf(ingredient)}
                schema={this.schemaOf(ingredient)}
                onSubmit={this.submit}
              >
                {({ options }) => (
                  <Inputs isSending={this.sending.isBusy}>{this.renderFields(ingredient, options)}</Inputs>
                )}
              </TaveForm>
            </HeaderPane>
          )
        }
      </FullModal>
    );
  }
}

interface FieldProps {
  options: FormState;
  name: string;
  label: string;
  placeholder: string;
  kind?: "decimal" | "whole" | "dollars" | "pin";
}

/** Half a row of such a form. */
export const NumberField = ({ kind = "decimal", ...props }: FieldProps) => {
  const Field = kind === "pin" ? PinField : ModalText;
  return (
    <Field
      {...props}
      flex
      aria-label={props.placeholder}
      dollars={kind === "dollars"}
      keyboardType={kind === "decimal" ? "decimal-pad" : "number-pad"}
      containerStyle={fieldStyles.field}
    />
  );
};
