import type { ConnectTcp } from "./contracts";

// A page can't open a TCP connection. Its server does so for it: the WebSocket opens once the device has accepted,
// binary messages are bytes for it, and "end" asks to close when it has them all.
export const connectTcp: ConnectTcp = (host, port, timeout) =>
  new Promise((resolve, reject) => {
    const address = new URL(`/tcp?host=${encodeURIComponent(host)}&port=${port}`, location.href);
    address.protocol = address.protocol.replace("http", "ws");
    const socket = new WebSocket(address);
    const timer = setTimeout(() => socket.close(), timeout);
    const closed = new Promise<void>((done, failed) => {
      socket.onclose = ({ code }) => {
        const error = new Error(`No answer from ${host}:${port}`);
        clearTimeout(timer);
        reject(error); // counts only before it was open
        if (code === 1000) done();
        else failed(error);
      };
    });
    closed.catch(() => {}); // told by `end`
    socket.onopen = () => {
      clearTimeout(timer);
      resolve({
        write: (bytes) => socket.send(new Uint8Array(bytes)),
        end() {
          socket.send("end");
          return closed;
        },
      });
    };
  });
