// An update of the app that comes over the air. The page asks its own server, and a restart is a reload.
import type { IncomingMessage, ServerResponse } from "node:http";
import { setTimeout as wait } from "node:timers/promises";
import { version } from "../package.json";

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
    async serve(request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL): Promise<boolean> {
      if (!/^\/updates\/(check|download|running)$/.test(pathname)) return false;
      const reply = (body: object) => {
        response.setHeader("content-type", "application/json");
        response.end(JSON.stringify(body));
        return true;
      };
      // A browser that has an update keeps its number, and the channel that it came by.
      const [, installed, key = ""] = /\bupdate=(\d+):([^;]*)/.exec(request.headers.cookie ?? "") ?? [];
      if (pathname === "/updates/running") {
        const running = { appVersion: version, key: decodeURIComponent(key) || null, label: `v${installed}` };
        return reply({ success: true, data: installed ? running : null });
      }
      const isInstalled = Number(installed) === offer?.id;
      if (pathname === "/updates/check") {
        return reply({ success: true, data: offer && !isInstalled ? { mandatory: offer.mandatory } : null });
      }
      if (offer?.download === "slow") await wait(SLOW);
      if (!offer || offer.download === "failing") return reply({ success: false, error: "UPDATE_FAILED" });
      const channel = encodeURIComponent(searchParams.get("key") ?? "");
      response.setHeader("set-cookie", `update=${offer.id}:${channel}; Path=/; SameSite=Strict`);
      return reply({ success: true, data: null });
    },
  };
}
