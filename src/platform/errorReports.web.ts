import { ignore } from "@/values/ignore";
import type { Breadcrumb, ErrorReports, Severity } from "./contracts";
import { knownSecrets } from "./knownSecrets";
import { scrub } from "./scrub";

/** What the page's own server receives under "/errors". */
export interface ErrorReport {
  /** An error's name, or the whole text of a message. */
  name: string;
  message: string;
  stack: string | null;
  level: Severity;
  extra: Record<string, unknown> | null;
  /** The steps that led here, the oldest first. */
  breadcrumbs: Breadcrumb[];
  tags: Record<string, string>;
  release: string;
  environment: string;
  distribution: string;
  time: number;
}

const MAX_STEPS = 100;

let setup: Parameters<ErrorReports["start"]>[0] | null = null;
let tags: Record<string, string> = {};
const steps: Breadcrumb[] = [];

export const errorReports: ErrorReports = {
  start(options) {
    setup = options;
    if (typeof document === "undefined") return;
    addEventListener("error", ({ error }) => error && errorReports.sendException(error, { level: "error" }));
    addEventListener("unhandledrejection", ({ reason }) => {
      if (reason instanceof Error) errorReports.sendException(reason, { level: "error" });
    });
  },
  setTags(more) {
    tags = { ...tags, ...more };
  },
  addBreadcrumb(step) {
    knownSecrets(); // those of now: the step may be sent after they have changed
    steps.push(step);
    if (steps.length > MAX_STEPS) steps.shift();
  },
  sendException: (error, details) => void errorReports.deliverException(error, details).catch(ignore),
  deliverException: ({ name, message, stack }, { level, extra = null, breadcrumbs = [] }) =>
    send({ name, message, stack: stack ?? null, level, extra, breadcrumbs: [...steps, ...breadcrumbs] }),
  sendMessage: (text) =>
    void send({ name: text, message: text, stack: null, level: "info", extra: null, breadcrumbs: [...steps] }).catch(
      ignore,
    ),
};

function send(
  report: Pick<ErrorReport, "name" | "message" | "stack" | "level" | "extra" | "breadcrumbs">,
): Promise<void> {
  if (!setup) return Promise.reject(new Error("Error reports have not been started"));
  const { release, environment, distribution, depth } = setup;
  const secrets = knownSecrets();
  const body: ErrorReport = {
    ...scrub(report, secrets, depth + 3), // the report itself, its list of steps and each step's data lie around
    tags,
    release,
    environment,
    distribution,
    time: Date.now(),
  };
  const headers = { "Content-Type": "application/json" };
  return fetch("/errors", { method: "POST", headers, body: JSON.stringify(body) }).then(({ status }) => {
    if (status !== 204) throw new Error(`The report was answered with ${status}`); // a plain web server takes none
  });
}
