// The app for a café's own back office: `npm run build:web` and the like. Further options go to the last command.
const { execFileSync } = require("node:child_process");
const { join } = require("node:path");
const { loadProjectEnv } = require("@expo/env");
const { readBackOffice } = require("./settings");

const root = join(__dirname, "..");
const [kind, ...options] = process.argv.slice(2);

const run = (program, args, folder = "") => execFileSync(program, args, { cwd: join(root, folder), stdio: "inherit" });
const expo = (command, more = []) =>
  run(process.execPath, [require.resolve("expo/bin/cli"), ...command.split(" "), ...more]);

const builds = {
  web: () => expo("export -p web --output-dir dist/web", options),
  update: () => expo("export -p android -p ios --output-dir dist/update", options),
  // The folder of a tablet's build keeps the app's id, its number and its keys: each build gets a new one.
  android() {
    expo("prebuild --clean -p android");
    run("./gradlew", ["assembleRelease", "bundleRelease", ...options], "android");
  },
  ios() {
    expo("prebuild --clean -p ios");
    const app = ["-workspace", "TaveroPOS.xcworkspace", "-scheme", "TaveroPOS", "-configuration", "Release"];
    const archive = ["-destination", "generic/platform=iOS", "-archivePath", "TaveroPOS.xcarchive"];
    run("xcodebuild", ["archive", ...app, ...archive, "-allowProvisioningUpdates", ...options], "ios");
  },
};

try {
  // Read once for all commands: by themselves, they would read different files.
  loadProjectEnv(root, { mode: "production" });
  if (!process.env.EXPO_PUBLIC_MODE)
    throw new Error("EXPO_PUBLIC_MODE is missing: it says for which back office to build.");
  console.log(`Building for ${readBackOffice(process.env)}`);
  builds[kind]();
} catch (error) {
  if (error.status == null) console.error(error.message); // else the command has said why
  process.exitCode = 1;
}
