import { Platform } from "react-native";
import TcpSocket from "react-native-tcp-socket";
import { appState } from "./appState";
import type { ConnectTcp, ListenTcp, TcpConnection } from "./contracts";
import { HiddenNetwork } from "./HiddenNetwork";
import { watchProgress } from "./watchProgress";

/** Bytes a write. Only its end says that the printer still reads. */
const PIECE = 8192;
/** A printer that is busy with another register may take the connection and hang up at once: that is a refusal, too. */
const SETTLED = 100;

/** The first attempt under way to each device. */
const attempts = new Map<string, ReturnType<ConnectTcp>>();

/**
 * On Android the library waits for two answers at a time, and all others stand in line. So a printer that is off is asked
 * once, however many slips are meant for it, and the others have their turn.
 */
export const connectTcp: ConnectTcp = (host, port, timeout) => {
  const device = `${host}:${port}`;
  const first = attempts.get(device);
  if (first) return first.then(() => connect(host, port, timeout)); // fails with it
  const attempt = connect(host, port, timeout);
  attempts.set(device, attempt);
  return attempt.finally(() => attempts.delete(device));
};

const connect: ConnectTcp = (host, port, timeout) =>
  new Promise((resolve, reject) => {
    // The library gives up by itself. This one may have had to stand in line.
    const timer = setTimeout(() => fail(new Error(`No answer from ${host}:${port}`)), 2 * timeout);
    const fail = (error: Error) => {
      clearTimeout(timer);
      socket.destroy();
      reject(error);
    };
    const socket = TcpSocket.createConnection({ host, port, connectTimeout: timeout }, () => {
      clearTimeout(timer);
      let failure: Error | null = null;
      let unsent = 0;
      let isEnding = false;
      let stall: (error: Error) => void;
      const progress = watchProgress(() => {
        stall(new Error(`${host}:${port} has stopped reading`));
        socket.destroy();
      });
      const closed = new Promise<void>((done, failed) => {
        stall = failed;
        socket.on("error", (error) => {
          failure = error;
        });
        socket.on("close", () => {
          progress.stop();
          if (failure || unsent) failed(failure ?? new Error(`${host}:${port} hung up`));
          else done();
        });
      });
      closed.then(() => reject(new Error(`${host}:${port} hung up`)), reject); // later, end() tells it
      // On Android the library closes at once, and what it hasn't sent yet is lost.
      const closeWhenSent = () => {
        if (isEnding && !unsent) socket.end();
      };
      const connection: TcpConnection = {
        write(bytes) {
          for (let at = 0; at < bytes.length; at += PIECE) {
            unsent++;
            socket.write(bytes.slice(at, at + PIECE), undefined, (error) => {
              if (error) return; // "close" follows
              progress.moved();
              unsent--;
              closeWhenSent();
            });
          }
        },
        end() {
          isEnding = true;
          closeWhenSent();
          return closed;
        },
      };
      setTimeout(() => resolve(connection), SETTLED);
    });
    socket.on("error", (failure) => fail(explain(failure)));
    socket.on("end", () => fail(new Error(`${host}:${port} hung up`))); // on Android it may come before the connection
  });

/** The library hands out a text. */
function explain(failure: Error | string): Error {
  const error = failure instanceof Error ? failure : new Error(failure);
  return Platform.OS === "ios" && /no route to host/i.test(error.message) ? new HiddenNetwork() : error;
}

/** After a failure, such as a port that the app's last run hasn't let go of yet. */
const LISTEN_AGAIN = 3000;

export const listenTcp: ListenTcp = (port, onClient, onError) => {
  const sockets = new Set<ReturnType<typeof TcpSocket.createConnection>>();
  const serve = (socket: ReturnType<typeof TcpSocket.createConnection>) => {
    const client = { isOpen: true, write: (text: string) => void socket.write(text) };
    const end = () => {
      client.isOpen = false;
      sockets.delete(socket);
    };
    sockets.add(socket);
    socket.on("close", end);
    socket.on("error", (error) => {
      end();
      onError(error);
    });
    const decoder = new TextDecoder(); // a piece may end in the middle of a character
    const take = onClient(client);
    socket.on("data", (bytes) => take(decoder.decode(bytes as Uint8Array, { stream: true })));
  };

  let server: ReturnType<typeof TcpSocket.createServer> | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const open = () => {
    clearTimeout(timer);
    const opened = TcpSocket.createServer({ keepAlive: true }, serve);
    server = opened;
    opened.on("listening", () => server === opened || opened.close());
    opened.on("error", (error) => {
      onError(error);
      if (server === opened) timer = setTimeout(open, LISTEN_AGAIN);
    });
    opened.listen({ port, host: "0.0.0.0", reuseAddress: true });
  };
  const close = () => {
    clearTimeout(timer);
    server?.close();
    server = null;
  };
  open();
  // An iPad takes the port from an app that sleeps, and doesn't tell.
  const unwatch = appState.onChange((state) => {
    if (Platform.OS !== "ios") return;
    if (state === "background") close();
    else if (state === "active" && !server) open();
  });
  return () => {
    unwatch();
    close();
    for (const socket of sockets) socket.destroy();
  };
};
