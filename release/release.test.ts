/*
 * Checks that settings reach a build as they should. One test bundles the same small file twice
 * with different settings and reads the result, which fails if the second build reuses a module
 * kept from the first. The tables below call readBackOffice directly, with settings it has to name
 * and settings it has to refuse.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join, relative } from "node:path";
import { readBackOffice } from "./settings";

const ROOT = join(__dirname, "..");

test("a build has its own settings, not those of the build before", () => {
  mkdirSync(join(ROOT, "dist"), { recursive: true });
  const folder = mkdtempSync(join(ROOT, "dist/settings-"));
  const entry = join(folder, "entry.js");
  const bundle = join(folder, "bundle.js");
  writeFileSync(entry, 'console.log("Built for", process.env.EXPO_PUBLIC_PAYMENT_SITE);');
  try {
    // Entry and bundle keep their paths in both rounds, so the setting is all that differs.
    for (const EXPO_PUBLIC_PAYMENT_SITE of ["https://one.example", "https://two.example"]) {
      const file = ["--entry-file", relative(ROOT, entry), "--bundle-output", bundle];
      const options = ["--platform", "android", "--dev", "false", "--minify", "false", ...file];
      execFileSync(process.execPath, ["node_modules/expo/bin/cli", "export:embed", ...options], {
        cwd: ROOT,
        env: { ...process.env, EXPO_PUBLIC_PAYMENT_SITE, CI: "1", EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1" },
      });
      // Not minified, the bundle still has the call as written, with the address in place of the
      // variable.
      expect(/"Built for", "(.*?)"/.exec(readFileSync(bundle, "utf8"))?.[1]).toBe(EXPO_PUBLIC_PAYMENT_SITE);
    }
  } finally {
    rmSync(folder, { recursive: true });
  }
});

const API = "https://office.example";

test.each([
  [{}, "the demo (LOCAL)"],
  [{ EXPO_PUBLIC_LOCAL_SERVER: "http://192.168.1.20:6969" }, "http://192.168.1.20:6969 (LOCAL)"],
  [{ EXPO_PUBLIC_MODE: "STAGING", EXPO_PUBLIC_TEST_API: API }, `${API} (STAGING)`],
])("names the back office of %j", (settings, name) => expect(readBackOffice(settings)).toBe(name));

// A part of the message is enough for toThrow. The last row shows that an optional address is
// refused once it is there but empty.
test.each([
  [{ EXPO_PUBLIC_MODE: "production" }, "EXPO_PUBLIC_MODE is 'production'"],
  [{ EXPO_PUBLIC_MODE: "PRODUCTION", EXPO_PUBLIC_PRODUCTION_API: API }, "EXPO_PUBLIC_PRODUCTION_LIVE is missing"],
  [{ EXPO_PUBLIC_MODE: "STAGING", EXPO_PUBLIC_TEST_API: "office.example" }, "EXPO_PUBLIC_TEST_API is 'office.example'"],
  [{ EXPO_PUBLIC_PICTURES: "" }, "EXPO_PUBLIC_PICTURES is missing"],
])("refuses %j", (settings, reason) => expect(() => readBackOffice(settings)).toThrow(reason));
