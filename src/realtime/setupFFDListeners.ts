import { followRegister } from "@/display/followRegister";
import { getStore } from "@/running";
import { confirmDisplay } from "@/store/actions/devices/asDisplay";
import { updateSocketConnected } from "@/store/slices/hardware";
import { openConnection } from "./openConnection";
import { checkOnWaking } from "./setupListeners";

/** Opens the connection on which a customer display hears what its register does. */
export async function setupFFDListeners(): Promise<void> {
  const { dispatch, getState } = getStore()!;
  const connection = openConnection();
  let asking: ReturnType<typeof setTimeout> | undefined;

  /** After an outage the register may be back later than its display. The connecting screen asks again by itself. */
  const askForState = (pause = 2000) => {
    dispatch(confirmDisplay("ping", "pong"));
    if (getState().display.state) asking = setTimeout(askForState, pause, Math.min(2 * pause, 15_000));
  };

  const introduce = () => {
    const { display, secret } = getState().auth;
    connection.emit("display", { UNIQUE_ID: display, SECRET_ID: secret });
  };
  checkOnWaking(introduce);

  connection.on("connect", () => {
    introduce();
    dispatch(updateSocketConnected(true));
    // The register has gone on meanwhile. Not before the back office knows who listens: the answer would be lost.
    connection.io.engine.once("drain", () => askForState());
  });
  connection.on("disconnect", (reason) => {
    clearTimeout(asking);
    dispatch(updateSocketConnected(false));
    // Closed by the back office: the library doesn't come back by itself then.
    if (reason === "io server disconnect") setTimeout(() => connection.connect(), 5000);
  });
  connection.on("DISPLAY_STATE", (news) => {
    clearTimeout(asking);
    dispatch(followRegister(news));
  });
}
