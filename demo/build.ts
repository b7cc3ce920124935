// Builds the app for the browser when its sources have changed since the last build.
import { spawn } from "node:child_process";
import { readdirSync, renameSync, rmSync, statSync, utimesSync } from "node:fs";
import { join } from "node:path";
import { SITE } from "./site";

const ROOT = join(__dirname, "..");
const SOURCES = [
  "src",
  "assets",
  "public",
  "index.ts",
  "app.config.ts",
  "package.json",
  "babel.config.js",
  "metro.config.js",
];

const changed = (path: string): number => {
  const found = statSync(join(ROOT, path), { throwIfNoEntry: false });
  if (!found?.isDirectory()) return found?.mtimeMs ?? 0;
  return Math.max(found.mtimeMs, ...readdirSync(join(ROOT, path)).map((name) => changed(join(path, name))));
};

const builtAt = () => statSync(join(SITE, "index.html"), { throwIfNoEntry: false })?.mtimeMs ?? 0;
const isCurrent = () => builtAt() > Math.max(...SOURCES.map(changed));

export async function buildSite(say: (text: string) => void = console.log): Promise<void> {
  if (isCurrent()) return;
  say(
    builtAt()
      ? "The app has changed: building it anew ..."
      : "Building the app for the browser: the first time takes a minute ...",
  );
  const started = Date.now();
  const ticking = setInterval(() => say(`... still building, ${Math.round((Date.now() - started) / 1000)} s`), 10_000);
  const output: string[] = [];
  // Built aside: until it is complete, whoever serves the old one goes on doing so.
  const folder = `dist/demo-${process.pid}`;
  const env: NodeJS.ProcessEnv = {
    ...process.env,
    EXPO_NO_DOTENV: "1",
    EXPO_OFFLINE: "1",
    EXPO_NO_TELEMETRY: "1",
    CI: "1",
  };
  // Settings for a real back office, in the shell or in a file, aren't the demo's.
  for (const name of Object.keys(env)) if (name.startsWith("EXPO_PUBLIC_")) delete env[name];
  const code = await new Promise<number | null>((resolve) => {
    const build = spawn(process.execPath, [expo, "export", "-p", "web", "--output-dir", folder], {
      cwd: ROOT,
      env,
    });
    for (const stream of [build.stdout, build.stderr]) stream.on("data", (text) => output.push(String(text)));
    build.on("close", resolve);
  });
  clearInterval(ticking);
  const fresh = join(ROOT, folder);
  if (code !== 0) {
    rmSync(fresh, { recursive: true, force: true });
    throw new Error(`The app can't be built:\n${output.join("")}`);
  }
  // Another run has built the same meanwhile, and is using it.
  if (isCurrent()) return rmSync(fresh, { recursive: true, force: true });
  // What was changed while it ran belongs into the next one.
  utimesSync(join(fresh, "index.html"), started / 1000, started / 1000);
  rmSync(SITE, { recursive: true, force: true });
  renameSync(fresh, SITE);
  say(`Built in ${Math.round((Date.now() - started) / 1000)} s.`);
}

const expo = join(ROOT, "node_modules/expo/bin/cli");
