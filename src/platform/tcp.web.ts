import { ignore } from "@/values/ignore";
import type { ConnectTcp, ListenTcp } from "./contracts";
import { watchProgress } from "./watchProgress";

// A page can't open a TCP connection. Its server does so for it: the WebSocket opens once the device has accepted,
// binary messages are bytes for it, and "end" asks to close when it has them all. Each message that comes
// back says that the device has taken some.
export const connectTcp: ConnectTcp = (host, port, timeout) =>
  new Promise((resolve, reject) => {
    const socket = openSocket(`/tcp?host=${encodeURIComponent(host)}&port=${port}`);
    const timer = setTimeout(() => socket.close(), timeout);
    let progress: ReturnType<typeof watchProgress> | undefined;
    let stall: (error: Error) => void;
    const closed = new Promise<void>((done, failed) => {
      stall = failed;
      socket.onclose = ({ code }) => {
        const error = new Error(`No answer from ${host}:${port}`);
        clearTimeout(timer);
        progress?.stop();
        reject(error); // counts only before it was open
        if (code === 1000) done();
        else failed(error);
      };
    });
    closed.catch(ignore); // told by `end`
    socket.onopen = () => {
      clearTimeout(timer);
      progress = watchProgress(() => {
        stall(new Error(`${host}:${port} has stopped reading`));
        socket.close();
      });
      socket.onmessage = progress.moved;
      resolve({
        write: (bytes) => socket.send(new Uint8Array(bytes)),
        end() {
          socket.send("end");
          return closed;
        },
      });
    };
  });

// Nor can it take one in. Its server does that, too, and one WebSocket carries them all: [2, "Hi"] is what came from the
// second one or goes to it. Each begins with an empty text and ends with null.
export const listenTcp: ListenTcp = (port, onClient, onError) => {
  const socket = openSocket(`/tcp/listen?port=${port}`);
  const clients = new Map<number, (text: string | null) => void>();
  const takeIn = (id: number) => {
    const client = { isOpen: true, write: (text: string) => socket.send(JSON.stringify([id, text])) };
    const take = onClient(client);
    clients.set(id, (text) => {
      if (text === null) client.isOpen = false;
      else take(text);
    });
  };
  socket.onmessage = ({ data }) => {
    const [id, text] = JSON.parse(data) as [number, string | null];
    if (!clients.has(id)) takeIn(id);
    else clients.get(id)!(text);
  };
  socket.onclose = () => {
    for (const take of clients.values()) take(null);
    onError(new Error(`Nobody listens on port ${port} any more`));
    // The server may only be restarting.
    const again = setTimeout(() => {
      stop = listenTcp(port, onClient, onError);
    }, 2000);
    stop = () => clearTimeout(again);
  };
  let stop = () => {
    socket.onclose = null;
    socket.close();
  };
  return () => stop();
};

function openSocket(path: string): WebSocket {
  const address = new URL(path, location.href);
  address.protocol = address.protocol.replace("http", "ws");
  return new WebSocket(address);
}
