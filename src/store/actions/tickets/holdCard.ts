// Has a reader take a card without charging it, so that an open ticket can be paid with it later.
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import type { SetupIntent, WifiReaderAction } from "@/records/readers";
import { deviceSetting } from "@/records/settings";
import { perStore } from "@/store/perStore";
import type { Dispatch, Thunk } from "@/store/reducer";
import { ignore } from "@/values/ignore";
import { takeTurns } from "@/values/takeTurns";
import { sendDisplay } from "../devices/display";
import { cancelWifiReaderAction, getWifiReader, getWifiReaderAction, isCardReaderConnected } from "../devices/readers";

/** The id of the card's payment method, or why there is none. "ENDED": the reader gave up before a card came. */
export type Collected = { card: string } | { problem: "NO_READER" | "NOT_STARTED" | "DECLINED" | "ENDED" };

const FRONT_POLL_MS = 2000;
const WIFI_POLL_MS = 2500;

/** The internet reader takes one order after the other: a cancellation must not overtake the next setup. */
const cancelling = perStore(takeTurns);

/** Asks for a card on the front reader, else on the internet reader. `done` comes once, and never after the returned call. */
export const collectCardToHold =
  (done: (outcome: Collected) => void): Thunk<() => void> =>
  (dispatch, getState) => {
    const wifiID = deviceSetting(getState().shop.deviceSettings, "WIFI_READER");
    const reader = dispatch(isCardReaderConnected())
      ? frontReader(dispatch)
      : wifiID && wifiReader(dispatch, wifiID, cancelling(getState));
    let isOver = false;
    let poll: ReturnType<typeof setInterval> | undefined;
    const end = (outcome?: Collected) => {
      if (isOver) return;
      isOver = true;
      clearInterval(poll);
      if (reader && !(outcome && "card" in outcome)) reader.release();
      if (outcome) done(outcome);
    };
    if (!reader) end({ problem: "NO_READER" });
    else {
      reader
        .start(() => isOver)
        .then(
          (setup) => {
            // Polls don't wait for each other.
            const look = () => reader.look(setup).then((outcome) => outcome && end(outcome), ignore);
            if (!isOver) poll = setInterval(look, reader.period);
          },
          () => end({ problem: "NOT_STARTED" }),
        );
    }
    return () => end();
  };

interface Reader {
  period: number;
  start(isOver: () => boolean): Promise<SetupIntent>;
  /** Null while the customer has yet to act. */
  look(setup: SetupIntent): Promise<Collected | null>;
  /** Stops asking for this card; of whatever else the reader does, nothing. */
  release(): void;
}

function frontReader(dispatch: Dispatch): Reader {
  let shown: SetupIntent | undefined;
  return {
    period: FRONT_POLL_MS,
    async start(isOver) {
      const setup = await request<SetupIntent>("terminal/setup", "POST");
      if (isOver()) return setup;
      shown = setup;
      dispatch(sendDisplay("preauth", false, { client_secret: setup.client_secret }));
      return setup;
    },
    look: readAttempt,
    release() {
      if (shown) dispatch(sendDisplay("cancel-preauth", false, { client_secret: shown.client_secret }));
    },
  };
}

function wifiReader(dispatch: Dispatch, READER_ID: string, inTurn: ReturnType<typeof takeTurns>): Reader {
  let id: string | undefined;
  let mayAsk = false;
  /** What doesn't say that it is something else is taken for ours. */
  const isOurs = (action?: WifiReaderAction | null): action is WifiReaderAction =>
    !!action &&
    !["process_payment_intent", "set_reader_display"].includes(action.type ?? "") &&
    (!id || (action.process_setup_intent?.setup_intent ?? id) === id);
  const isAsking = (action?: WifiReaderAction | null) =>
    isOurs(action) && action.status !== "succeeded" && action.status !== "failed";
  const release = () => {
    if (!mayAsk) return;
    inTurn(async () => {
      const isBusy = await dispatch(getWifiReader()).then(
        (reader) => isAsking(reader?.action),
        () => true, // left as it is, it would take the next customer's card
      );
      if (isBusy) await dispatch(cancelWifiReaderAction());
    }).catch(ignore);
  };
  return {
    period: WIFI_POLL_MS,
    async start(isOver) {
      await inTurn(async () => {}); // until the cancellations have ended
      if (isOver()) throw new Error("Given up before the reader was asked");
      mayAsk = true;
      try {
        const setup = await request<SetupIntent>("terminal/setup", "POST", { READER_ID });
        id = setup.id;
        if (isOver()) release();
        return setup;
      } catch (failure) {
        mayAsk = !isRefusal(failure);
        throw failure;
      }
    },
    async look(setup) {
      const action = await dispatch(getWifiReaderAction());
      if (isAsking(action)) return null;
      // The action may be the last sale's, or already the next one's: the setup itself tells whether a card came.
      return (await readAttempt(setup)) ?? (isOurs(action) && action.status === "failed" ? { problem: "ENDED" } : null);
    },
    release,
  };
}

async function readAttempt({ id }: SetupIntent): Promise<Collected | null> {
  const { latest_attempt } = await request<SetupIntent>(`terminal/setup/${id}`);
  if (!latest_attempt) return null;
  const card = latest_attempt.payment_method_details?.card_present?.generated_card;
  return card ? { card } : { problem: "DECLINED" };
}
