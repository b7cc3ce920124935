import { Component, createRef } from "react";
import { onTouch } from "@/access/touches";
import type { KioskRoutes } from "@/records/routes";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { ignore } from "@/values/ignore";
import { type Resettable, resetTo, showOutcome } from "./stack";

interface Props extends Connected<"kiosk"> {
  /** The one in front. */
  screen: keyof KioskRoutes | undefined;
  navigation: Resettable;
}

/** Without a touch for so long, the customer is asked whether they are there, and then has so long to touch the screen. */
const PATIENCE_MS = 60_000;
const ANSWER_MS = 20_000;

/** Ends what a customer has walked away from: the next one would find their name, phone number, points and order. */
class AbandonedOrder extends Component<Props> {
  private readonly question = createRef<ConfirmModal>();
  private timer?: ReturnType<typeof setTimeout>;
  private stopListening = () => {};

  override componentDidMount() {
    this.stopListening = onTouch(this.wait);
  }

  override componentDidUpdate(before: Props) {
    if (before.screen !== this.props.screen) this.wait();
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
    this.stopListening();
  }

  private readonly wait = () => {
    clearTimeout(this.timer);
    if (this.props.screen !== "Home") this.timer = setTimeout(this.ask, PATIENCE_MS);
  };

  private readonly ask = () => {
    this.timer = setTimeout(this.end, ANSWER_MS);
    this.question.current?.open().then(this.wait);
  };

  private readonly end = async () => {
    const { actions, navigation, screen } = this.props;
    this.question.current?.close();
    // It is paid, and only the tip is open.
    if (screen === "Tip") return showOutcome(navigation, await actions.createKioskTicket(0));
    resetTo(navigation, "Home");
    actions.cancelWifiReaderAction().catch(ignore);
    actions.endKioskOrder();
  };

  override render() {
    return <ConfirmModal ref={this.question} alert title="Are you still there?" message="Touch the screen to go on." />;
  }
}

export default setupReduxConnection(["kiosk"])(AbandonedOrder);
