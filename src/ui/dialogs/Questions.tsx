import { Component, createRef } from "react";
import { setAsk } from "@/store/confirmAlert";
import { ConfirmModal } from "./ConfirmModal";

interface Question {
  id: number;
  title: string;
  message?: string;
  answer: (isYes: boolean) => void;
}

/** Draws what `confirmAlert` asks. It isn't in the store, which a start may still empty: an update is offered by then. */
export class Questions extends Component<object, { asked: Question[] }> {
  override state = { asked: [] as Question[] };
  private count = 0;
  private stop = () => {};

  override componentDidMount() {
    this.stop = setAsk(
      (title, message) =>
        new Promise((resolve, reject) => {
          const answer = (isYes: boolean) => (isYes ? resolve(true) : reject());
          const question = { id: ++this.count, title, message, answer };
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
  private readonly dialog = createRef<ConfirmModal>();

  override async componentDidMount() {
    const { id, title, message, answer, onEnd } = this.props;
    answer(await this.dialog.current!.open(title, message));
    onEnd(id);
  }

  override render() {
    return <ConfirmModal ref={this.dialog} hideLogo />;
  }
}
