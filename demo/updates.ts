// An update of the app that comes over the air. The page asks its own server, and a restart is a reload.
import type { IncomingMessage, ServerResponse } from "node:http";
import { setTimeout as wait } from "node:timers/promises";

interface Offer {
  mandatory: boolean;
  /** How the download goes. */
  download?: "fast" | "slow" | "failing";
}

const SLOW = 15_000;

export function makeUpdates() {
  let offer: (Offer & { id: number }) | null = null;
  let lastID = 0;

  return {
    get offered() {
      return offer;
    },
    /** Null: nothing newer than what the devices run. */
    offer(next: Offer | null) {
      offer = next && { ...next, id: ++lastID };
    },
    /** Answers whether the request was one of these. */
    async serve(request: IncomingMessage, response: ServerResponse, { pathname }: URL): Promise<boolean> {
      if (pathname !== "/updates/check" && pathname !== "/updates/download") return false;
      const reply = (body: object) => {
        response.setHeader("content-type", "application/json");
        response.end(JSON.stringify(body));
        return true;
      };
      // A browser that has the update keeps its number.
      const isInstalled = offer && request.headers.cookie?.includes(`update=${offer.id}`);
      if (pathname === "/updates/check") {
        return reply({ success: true, data: offer && !isInstalled ? { mandatory: offer.mandatory } : null });
      }
      if (offer?.download === "slow") await wait(SLOW);
      if (!offer || offer.download === "failing") return reply({ success: false, error: "UPDATE_FAILED" });
      response.setHeader("set-cookie", `update=${offer.id}; Path=/; SameSite=Strict`);
      return reply({ success: true, data: null });
    },
  };
}
