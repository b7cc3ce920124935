import * as Sentry from "@sentry/react-native";
import type { ErrorReports } from "./contracts";
import { knownSecrets } from "./knownSecrets";
import { scrub } from "./scrub";

const clean = <Value>(value: Value): Value => scrub(value, knownSecrets(), Number.POSITIVE_INFINITY);

/** How long a user waits for the service. */
const PATIENCE = 10_000;

export const errorReports: ErrorReports = {
  start: ({ project, release, environment, distribution, depth }) =>
    Sentry.init({
      dsn: project ?? undefined,
      release,
      environment,
      dist: distribution,
      normalizeDepth: depth,
      // The service's own steps (addresses asked, lines on the console) pass through here as well as the app's.
      beforeBreadcrumb: (step) => ({
        ...step,
        message: clean(step.message),
        data: scrub(step.data, knownSecrets(), depth),
      }),
      beforeSend: (event) => ({
        ...event,
        message: clean(event.message),
        exception: clean(event.exception),
        extra: clean(event.extra),
        breadcrumbs: clean(event.breadcrumbs),
        contexts: clean(event.contexts),
        request: clean(event.request),
      }),
    }),
  setTags: (tags) => void Sentry.setTags(tags),
  addBreadcrumb: ({ message, data }) => Sentry.addBreadcrumb({ message, data: data ?? undefined }),
  sendException: (error, { level, extra, breadcrumbs = [] }) =>
    Sentry.withScope((scope) => {
      scope.setLevel(level);
      if (extra) scope.setExtras(extra);
      for (const { message, data } of breadcrumbs) scope.addBreadcrumb({ message, data: data ?? undefined });
      Sentry.captureException(error);
    }),
  // The library keeps what it can't send, and doesn't tell when it has: so the service is first asked whether it is there.
  async deliverException(error, details) {
    const dsn = Sentry.getClient()?.getDsn();
    if (!dsn) throw new Error("This build has no error-reporting service");
    const asking = new AbortController();
    setTimeout(() => asking.abort(), PATIENCE);
    await fetch(`${dsn.protocol}://${dsn.host}${dsn.port ? `:${dsn.port}` : ""}/`, {
      method: "HEAD",
      signal: asking.signal,
    });
    errorReports.sendException(error, details);
    if (!(await Sentry.flush())) throw new Error("The report could not be handed over");
  },
  sendMessage: (text) => void Sentry.captureMessage(text),
};
