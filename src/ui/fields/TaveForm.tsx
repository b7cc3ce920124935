import {
  Formik,
  type FormikErrors,
  type FormikProps,
  type FormikValues,
  validateYupSchema,
  yupToFormErrors,
} from "formik";
import { Component, createRef, type ReactNode } from "react";
import type { ObjectSchema } from "yup";
import { Unsaved } from "../dialogs/Unsaved";
import { Container, type ContainerProps } from "../layout/Container";
import type { FormState } from "./formState";

interface Props<Values extends FormikValues> extends Omit<ContainerProps, "children"> {
  /** What the form starts with; later changes of this prop leave it alone. */
  values: Values;
  onSubmit: (values: Values) => unknown;
  schema?: ObjectSchema<object>;
  children: (form: {
    isValid: boolean;
    handleSubmit: () => void;
    /** For the fields, as their prop of the same name. */
    options: FormikProps<Values>;
  }) => ReactNode;
}

/** Keeps a form's values, checks them from the start, and hands them over when they are right. */
export class TaveForm<Values extends FormikValues> extends Component<Props<Values>> {
  private readonly form = createRef<FormikProps<Values>>();
  /** Known before the first draw, so that a button for a valid form doesn't flash. */
  private readonly firstErrors = findErrors(this.props);
  /** What the fields themselves refuse. */
  private refusals: Record<string, string> = {};

  /** For a button outside the form. Resolves once `onSubmit` has ended, or the values were refused. */
  submit = async () => this.form.current?.submitForm();
  resetForm = () => this.form.current?.resetForm();
  setFieldError = (name: string, message: string) => this.form.current?.setFieldError(name, message);
  setFieldValue = (name: string, value: unknown) => this.form.current?.setFieldValue(name, value);

  private readonly refuse: FormState["refuse"] = (name, problem) => {
    const { [name]: _, ...others } = this.refusals;
    this.refusals = problem === null ? others : { ...others, [name]: problem };
  };

  override render() {
    const { values, onSubmit, schema, children, ...box } = this.props;
    return (
      <Formik
        innerRef={this.form}
        initialValues={values}
        validationSchema={schema}
        validate={() => this.refusals as FormikErrors<Values>}
        initialErrors={this.firstErrors}
        onSubmit={async (entered) => {
          await onSubmit(entered);
        }}
      >
        {(form) => {
          const options = { ...form, refuse: this.refuse };
          return (
            <Container {...box}>
              <Unsaved when={form.dirty} />
              {children({ isValid: form.isValid, handleSubmit: () => form.handleSubmit(), options })}
            </Container>
          );
        }}
      </Formik>
    );
  }
}

/** What is wrong with the values, by field. */
export function findErrors<Values extends FormikValues>({
  values,
  schema,
}: Pick<Props<Values>, "values" | "schema">): FormikErrors<Values> {
  try {
    if (schema) validateYupSchema(values, schema, true);
    return {};
  } catch (failure) {
    return yupToFormErrors(failure);
  }
}
