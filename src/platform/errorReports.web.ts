import { fileStorage } from "@/platform/fileStorage";
import { ignore } from "@/values/ignore";
import { takeTurns } from "@/values/takeTurns";
import type { Breadcrumb, ErrorReports, Severity } from "./contracts";
import { knownSecrets } from "./knownSecrets";
import { scrub } from "./scrub";

/** What the page's own server receives under "/errors". */
interface ErrorReport {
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
    timer = setTimeout(postUnsent, 5000); // not while the app starts
    addEventListener("online", postUnsent);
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
  sendException: (error, details) => send(describe(error, details)),
  async deliverException(error, details) {
    const body = compose(describe(error, details));
    if (!body) throw new Error("Error reports have not been started");
    const { status } = await post(body);
    if (status !== 204) throw new Error(`The report was answered with ${status}`); // a plain web server takes none
  },
  sendMessage: (text) =>
    send({ name: text, message: text, stack: null, level: "info", extra: null, breadcrumbs: [...steps] }),
};

type Report = Pick<ErrorReport, "name" | "message" | "stack" | "level" | "extra" | "breadcrumbs">;

const describe = (
  { name, message, stack }: Error,
  { level, extra = null, breadcrumbs = [] }: Parameters<ErrorReports["sendException"]>[1],
): Report => ({ name, message, stack: stack ?? null, level, extra, breadcrumbs: [...steps, ...breadcrumbs] });

function send(report: Report): void {
  const body = compose(report);
  if (body) postOrKeep(body);
}

function compose(report: Report): string | null {
  if (!setup) return null;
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
  return JSON.stringify(body);
}

const post = (body: string) =>
  fetch("/errors", { method: "POST", headers: { "Content-Type": "application/json" }, body });

// --- Reports that got no answer wait on the device, the latest ones

const UNSENT = "error-reports";
const MAX_UNSENT = 30;
const PAUSE = 30_000;

let timer: ReturnType<typeof setTimeout> | undefined;
const inTurn = takeTurns();

function postOrKeep(body: string): void {
  post(body).catch(() => {
    if (typeof document === "undefined") return;
    changeUnsent((unsent) => [...unsent, body].slice(-MAX_UNSENT));
    timer ??= setTimeout(postUnsent, PAUSE);
  });
}

function postUnsent(): void {
  clearTimeout(timer);
  timer = undefined;
  changeUnsent((unsent) => {
    unsent.forEach(postOrKeep);
    return [];
  });
}

/** A report is a line: its JSON has no line break. */
function changeUnsent(change: (unsent: string[]) => string[]): void {
  inTurn(async () => {
    const before = (await fileStorage.get(UNSENT)) ?? "";
    const after = change(before.split("\n").filter(Boolean)).join("\n");
    if (after !== before) await fileStorage.set(UNSENT, after);
  }).catch(ignore);
}
