/*
 * Queues questions and messages from elsewhere in the app and shows a dialog for each. Mounting
 * registers the two handlers, and unmounting withdraws them. Each request becomes an entry in
 * `asked`, whose dialog opens as it mounts, passes on the answer and then removes its entry.
 */
import { Component, createRef } from "react";
import { setTell } from "@/platform/notices";
import { setAsk } from "@/store/confirmAlert";
import { ConfirmModal } from "./ConfirmModal";

interface Question {
  title: string;
  message?: string;
  /** Of a message, which has only this one. */
  button?: string;
  answer: (isYes: boolean) => void;
}

type Asked = Question & { id: number };

/**
 * Draws what `confirmAlert` asks, and the messages of `systemAlert`. They aren't in the store, which a start may still
 * empty: an update is offered by then.
 */
export class Questions extends Component<object, { asked: Asked[] }> {
  override state = { asked: [] as Asked[] };
  /**
   * Gives each entry an id of its own, so that two questions with the same text stay apart.
   */
  private count = 0;
  private stops: (() => void)[] = [];

  override componentDidMount() {
    this.stops = [
      setTell(({ onRead, ...notice }) => this.add({ ...notice, answer: () => onRead?.() })),
      setAsk(
        (title, message) =>
          new Promise((resolve, reject) => {
            // A "no" rejects, with no reason given, so whoever asks has to handle the rejection.
            this.add({ title, message, answer: (isYes) => (isYes ? resolve(true) : reject()) });
          }),
      ),
    ];
  }

  override componentWillUnmount() {
    for (const stop of this.stops) stop();
  }

  private add(question: Question) {
    const id = ++this.count;
    // Built from the latest state, so that two requests in one batch are both kept.
    this.setState(({ asked }) => ({ asked: [...asked, { ...question, id }] }));
  }

  private readonly end = (id: number) =>
    this.setState(({ asked }) => ({ asked: asked.filter((question) => question.id !== id) }));

  override render() {
    return this.state.asked.map((question) => <Shown key={question.id} {...question} onEnd={this.end} />);
  }
}

class Shown extends Component<Asked & { onEnd: (id: number) => void }> {
  private readonly dialog = createRef<ConfirmModal>();

  /**
   * The ref is set by the time this runs, so the dialog can open at once. The entry must stay
   * until the answer is in: removing it unmounts the dialog.
   */
  override async componentDidMount() {
    const { id, title, message, answer, onEnd } = this.props;
    answer(await this.dialog.current!.open(title, message));
    onEnd(id);
  }

  override render() {
    // Its presence makes this a message rather than a question.
    const { button } = this.props;
    return <ConfirmModal ref={this.dialog} hideLogo alert={button !== undefined} yes={button} />;
  }
}
