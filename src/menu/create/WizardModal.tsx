import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { ObjectSchema } from "yup";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Inputs } from "@/ui/dialogs/Inputs";
import type { FormState } from "@/ui/fields/formState";
import { findErrors } from "@/ui/fields/TaveForm";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { StepChips } from "./StepChips";

export interface WizardForm<Values extends object> extends FormState {
  values: Values;
  /** How often the step could not be left: each time, what is wrong comes into sight again. */
  refusals: number;
}

export interface WizardStep<Values extends object> {
  /** Its place among the steps, from 0. */
  id: number;
  name: string;
  render: (form: WizardForm<Values>) => ReactNode;
  schema?: ObjectSchema<object>;
  /** Of all its fields. */
  initialValues: Partial<Values>;
}

interface Props<Values extends object> {
  /** For screen readers. */
  title: string;
  steps: WizardStep<Values>[];
  /** Resolves with whether the work is done: the wizard then closes and begins anew. */
  onSubmit: (values: Values) => Promise<boolean>;
  isBusy: boolean;
  /** "Create" has to wait for something. */
  isDisabled: boolean;
  /** Stands in the place of the steps when nothing can be changed any more. */
  notice: ReactNode;
}

interface State<Values> {
  currentStep: number;
  /** What was entered: the rest has its initial value. */
  entered: Partial<Values>;
  touched: object;
  refusals: number;
}

const BEGINNING = { currentStep: 0, entered: {}, touched: {}, refusals: 0 };

/** One form in several steps. Closed half way, it keeps the step and all that was entered. */
export class WizardModal<Values extends object> extends Component<Props<Values>, State<Values>> {
  private readonly modal = createRef<FullModal>();

  override state: State<Values> = BEGINNING;

  /** With what was entered before a restart, it opens at its last step. */
  open = (entered: Partial<Values> | null = null) => {
    if (entered) this.setState({ ...BEGINNING, entered, currentStep: this.props.steps.length - 1 });
    this.modal.current?.open();
  };
  close = () => this.modal.current?.close();

  private get values(): Values {
    return Object.assign({}, ...this.props.steps.map(({ initialValues }) => initialValues), this.state.entered);
  }

  private readonly setFieldValue = (name: string, value: unknown) =>
    this.setState(({ entered }) => ({ entered: { ...entered, [name]: value } }));

  private errorsOf({ schema }: WizardStep<Values>) {
    return findErrors({ values: this.values, schema });
  }

  /** Shows the first of these steps that breaks its rules, with its messages. */
  private check(steps: WizardStep<Values>[]): boolean {
    const failing = steps.find((step) => Object.keys(this.errorsOf(step)).length > 0);
    if (!failing) return true;
    const fields = Object.fromEntries(Object.keys(failing.initialValues).map((name) => [name, true]));
    const { touched, refusals } = this.state;
    this.setState({ currentStep: failing.id, touched: { ...touched, ...fields }, refusals: refusals + 1 });
    return false;
  }

  private readonly next = () => {
    const { currentStep } = this.state;
    if (this.check([this.props.steps[currentStep]!])) this.setState({ currentStep: currentStep + 1 });
  };

  private readonly previous = () => this.setState({ currentStep: this.state.currentStep - 1 });

  private readonly create = async () => {
    if (!this.check(this.props.steps) || !(await this.props.onSubmit(this.values))) return;
    this.close();
    this.setState(BEGINNING);
  };

  override render() {
    return (
      <FullModal ref={this.modal} title={this.props.title} hideHeader>
        {() => this.renderStep()}
      </FullModal>
    );
  }

  private renderStep() {
    const { steps, isBusy, isDisabled, notice } = this.props;
    const { currentStep, touched, refusals } = this.state;
    const step = steps[currentStep]!;
    const { values, setFieldValue } = this;
    const form = { values, errors: this.errorsOf(step), touched, refusals, setFieldValue };
    return (
      <>
        <View style={styles.header}>
          <Touchable room onPress={this.close}>
            <TaveText>Back</TaveText>
          </Touchable>
          <StepChips names={steps.map(({ name }) => name)} current={currentStep} />
        </View>
        {notice || (
          <KeyboardScrollView key={step.id} contentContainerStyle={styles.page}>
            <Inputs isSending={isBusy}>{step.render(form)}</Inputs>
          </KeyboardScrollView>
        )}
        <View style={styles.bar}>
          {currentStep > 0 && !notice && (
            <TaveButton alt disabled={isBusy} onPress={this.previous} containerStyle={[styles.button, styles.previous]}>
              Back
            </TaveButton>
          )}
          {currentStep < steps.length - 1 ? (
            <TaveButton onPress={this.next} containerStyle={styles.button}>
              Next
            </TaveButton>
          ) : (
            <TaveButton
              key="create"
              loading={isBusy}
              disabled={isDisabled}
              onPress={this.create}
              containerStyle={styles.button}
            >
              Create
            </TaveButton>
          )}
        </View>
      </>
    );
  }
}

const SIDE = SPACE.XXL * 1.5;

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    alignItems: "center",
    gap: SIDE,
    paddingTop: SPACE.M,
    paddingHorizontal: SIDE,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  page: { flexGrow: 1, paddingHorizontal: SIDE, paddingBottom: SPACE.XL },
  bar: {
    flexDirection: "row",
    justifyContent: "flex-end",
    paddingVertical: SPACE.L,
    paddingHorizontal: SIDE,
    borderTopWidth: 1,
    borderColor: COLORS.BORDER,
  },
  button: { minWidth: 200 },
  previous: { marginRight: "auto" },
});
