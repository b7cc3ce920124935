import type { ClaimDevice } from "./contracts";

// The tab that runs the app holds a database open, and no other tab can open a newer version of it until that one is
// gone, however it ends. The browser's own locks would be plainer, but a page without HTTPS doesn't get them.
const NAME = "running-app";

/** A tab that is being reloaded mostly lets go within this time. Later, the notice goes again by itself. */
const GRACE = 500;
/** Behind another tab that waits, or a frozen one, a request isn't even told that it is blocked. */
const PATIENCE = 3000;

export const claimDevice: ClaimDevice = ({ onTaken, beforeLeaving }) =>
  new Promise((resolve) => {
    if (typeof indexedDB === "undefined") return resolve();
    const channel = new BroadcastChannel(NAME);
    let isWanted = true;
    let isAsking = false;
    let timer = setTimeout(tellTaken, PATIENCE);

    function tellTaken() {
      onTaken(() => {
        isWanted = true;
        channel.onmessage = null;
        if (!isAsking) ask();
        channel.postMessage("leave");
      });
    }

    function run(database?: IDBDatabase) {
      clearTimeout(timer);
      channel.onmessage = ({ data }) => {
        if (data === "who") channel.postMessage("me");
        if (data === "leave") beforeLeaving().finally(() => location.reload());
      };
      held.push(channel, database);
      resolve();
    }

    function ask(mayRetry = true) {
      isAsking = true;
      const request = indexedDB.open(NAME, Date.now());
      request.onblocked = wait;
      request.onsuccess = () => {
        isAsking = false;
        // The other tab may only be reloading: one that stands by doesn't snatch the app from it.
        if (isWanted) run(request.result);
        else request.result.close();
      };
      request.onerror = () => {
        if (!mayRetry) return run(); // a browser that stores nothing has nothing to lose
        indexedDB.deleteDatabase(NAME).onblocked = wait; // the clock was set back
        ask(false);
      };
    }

    let hasWaited = false;
    function wait() {
      if (hasWaited) return;
      hasWaited = true;
      clearTimeout(timer);
      timer = setTimeout(tellTaken, GRACE);
      // Only a tab that lives answers, not this one's own past.
      channel.onmessage = ({ data }) => {
        if (data === "me") isWanted = false;
      };
      channel.postMessage("who");
    }
    ask();
  });

/** What nothing refers to would be closed. */
const held: unknown[] = [];
