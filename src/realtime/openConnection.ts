import { io, type ManagerOptions, type Socket, type SocketOptions } from "socket.io-client";
import { getShortURL } from "@/backoffice/config";

/**
 * Opens a line on which the back office tells events. The library begins with requests, and has ended those when it passes
 * to a web socket: where that breaks just then, nothing more is heard, and the library would take 45 s to notice.
 */
export function openConnection(options: Partial<ManagerOptions & SocketOptions> = {}): Socket {
  const connection = io(getShortURL(), { query: { b64: 1 }, ...options });
  connection.io.on("open", () => {
    const { engine } = connection.io;
    const hangUp = () => {
      if (engine.readyState !== "open") return;
      Object.assign(engine.transport, { readyState: "open" }); // paused, it would close without a word
      engine.transport.close();
    };
    engine.once("upgrading", () => engine.once("upgradeError", hangUp));
  });
  return connection;
}
