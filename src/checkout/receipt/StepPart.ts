import type { StepProps } from "../CheckoutStep";

interface Step {
  readonly props: StepProps;
  /** The next order may have begun, which must get nothing that comes late for this one. */
  readonly isLeft: boolean;
  forceUpdate(): void;
}

/** A part of a step, with its own state and all that changes it. The step draws it. */
export abstract class StepPart<State> {
  abstract state: State;

  constructor(protected readonly step: Step) {}

  protected setState(change: Partial<State>): void {
    this.state = { ...this.state, ...change };
    this.step.forceUpdate();
  }
}
