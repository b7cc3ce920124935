import TcpSocket from "react-native-tcp-socket";
import type { ConnectTcp } from "./contracts";

export const connectTcp: ConnectTcp = (host, port, timeout) =>
  new Promise((resolve, reject) => {
    const timer = setTimeout(() => fail(new Error(`No answer from ${host}:${port}`)), timeout);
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
      const closed = new Promise<void>((done, failed) => {
        socket.on("error", (error) => {
          failure = error;
        });
        socket.on("close", () => {
          if (failure || unsent) failed(failure ?? new Error(`${host}:${port} hung up`));
          else done();
        });
      });
      closed.catch(() => {}); // told by end()
      // On Android the library closes at once, and what it hasn't sent yet is lost.
      const closeWhenSent = () => {
        if (isEnding && !unsent) socket.end();
      };
      resolve({
        write(bytes) {
          unsent++;
          socket.write(bytes, undefined, (error) => {
            if (error) return; // "close" follows
            unsent--;
            closeWhenSent();
          });
        },
        end() {
          isEnding = true;
          closeWhenSent();
          return closed;
        },
      });
    });
    socket.on("error", fail);
  });
