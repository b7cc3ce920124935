import { io } from "socket.io-client";
import { getShortURL } from "@/backoffice/config";
import { followRegister } from "@/display/followRegister";
import { getStore } from "@/running";
import { confirmDisplay } from "@/store/actions/devices/display";

/** Opens the connection on which a customer display hears what its register does. */
export async function setupFFDListeners(): Promise<void> {
  const { dispatch, getState } = getStore()!;
  const connection = io(getShortURL(), { query: { b64: 1 } });

  connection.on("connect", () => {
    const { display, secret } = getState().auth;
    connection.emit("display", { UNIQUE_ID: display, SECRET_ID: secret });
    // The register has gone on meanwhile. Not before the back office knows who listens: the answer would be lost.
    connection.io.engine.once("drain", () => dispatch(confirmDisplay("ping", "pong")));
  });
  // Closed by the back office: the library doesn't come back by itself then.
  connection.on("disconnect", (reason) => {
    if (reason === "io server disconnect") setTimeout(() => connection.connect(), 5000);
  });
  connection.on("DISPLAY_STATE", (news) => dispatch(followRegister(news)));
}
