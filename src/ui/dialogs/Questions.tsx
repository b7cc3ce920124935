import { Component, createRef } from "react";
import { setAsk } from "@/store/confirmAlert";
import { AlertModal } from "./AlertModal";

interface Question {
  id: number;
  title: string;
  message?: string;
  settle: (answer: Promise<true>) => void;
}

/** Draws what `confirmAlert` asks. It isn't in the store, which a start may still empty: an update is offered by then. */
export class Questions extends Component<object, { asked: Question[] }> {
  override state = { asked: [] as Question[] };
  private count = 0;
  private stop = () => {};

  override componentDidMount() {
    this.stop = setAsk(
      (title, message) =>
        new Promise((settle) => {
          const question = { id: ++this.count, title, message, settle };
          this.setState(({ asked }) => ({ asked: [...asked, question] }));
        }),
    );
  }

  override componentWillUnmount() {
    this.stop();
  }

  private readonly end = (id: number) =>
    this.setState(({ asked }) => ({ asked: asked.filter((question) => question.id !== id) }));

  override render() {
    return this.state.asked.map((question) => <Asked key={question.id} {...question} onEnd={this.end} />);
  }
}

class Asked extends Component<Question & { onEnd: (id: number) => void }> {
  private readonly dialog = createRef<AlertModal>();

  override componentDidMount() {
    const { id, settle, onEnd } = this.props;
    const answer = this.dialog.current!.open().then(() => true as const);
    settle(answer);
    answer.then(
      () => onEnd(id),
      () => onEnd(id),
    );
  }

  override render() {
    const { title, message = "" } = this.props;
    return <AlertModal ref={this.dialog} label={title} description={message} isConfirm yes="Yes" no="No" />;
  }
}
