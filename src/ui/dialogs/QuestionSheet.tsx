import { Component, createRef, type ReactNode } from "react";
import { Sheet, type SheetProps } from "./Sheet";
import { UntilAskerLeaves } from "./UntilLock";

interface Props<Answer> extends Omit<SheetProps, "onClosed"> {
  /** What it counts as when it is closed without an answer. Absent: the question then stays open for ever. */
  noAnswer?: Answer;
  children?: ReactNode;
}

/** A dialog in the middle that waits for an answer. */
export class QuestionSheet<Answer> extends Component<Props<Answer>> {
  private readonly sheet = createRef<Sheet>();
  private settle = (_answer: Answer) => {};

  /** Resolves with the first answer. */
  open = () => {
    this.sheet.current?.open();
    return new Promise<Answer>((resolve) => {
      this.settle = resolve;
    });
  };

  close = (answer: Answer) => {
    this.sheet.current?.close();
    this.settle(answer);
  };

  private readonly endUnanswered = () => {
    const { noAnswer } = this.props;
    if (noAnswer !== undefined) this.settle(noAnswer);
  };

  override render() {
    const { noAnswer: _, children, ...sheet } = this.props;
    return (
      <Sheet anchor="center" width={600} animated={false} {...sheet} ref={this.sheet} onClosed={this.endUnanswered}>
        {!sheet.isMessage && <UntilAskerLeaves end={() => this.sheet.current?.close()} />}
        {children}
      </Sheet>
    );
  }
}
