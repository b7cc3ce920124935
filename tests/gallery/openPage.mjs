import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "esbuild";
import { chromium } from "playwright-core";

/** Opens a page of the gallery in a browser of its own. What goes wrong there is printed. */
export async function openPage(name, width = 1280, height = 800) {
  const folder = await mkdtemp(join(tmpdir(), "gallery-"));
  await bundle(name, folder);
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium",
    args: [
      "--disable-gpu",
      "--no-first-run",
      "--disable-background-networking",
      "--host-resolver-rules=MAP * ~NOTFOUND",
    ],
  });
  const page = await browser.newPage({ viewport: { width, height } });
  page.on("pageerror", (error) => console.error(error.stack));
  page.on("console", (message) => message.type() === "error" && console.error(message.text()));
  await page.goto(pathToFileURL(join(folder, "page.html")).href);
  await page.locator("#root > *").first().waitFor();
  await page.evaluate(() => document.fonts.ready);
  const close = async () => {
    await browser.close();
    await rm(folder, { recursive: true });
  };
  return { page, close };
}

/** What Metro does for the web: the browser side of each file, react-native-web for React Native. */
async function bundle(name, folder) {
  const entry = `
    import { createElement } from "react";
    import { createRoot } from "react-dom/client";
    import { Frame } from "./frame";
    import Page from "./pages/${name}";
    createRoot(document.getElementById("root")).render(createElement(Frame, null, createElement(Page)));
  `;
  await build({
    stdin: { contents: entry, resolveDir: import.meta.dirname, loader: "tsx" },
    outfile: join(folder, "page.js"),
    bundle: true,
    jsx: "automatic",
    jsxDev: false,
    sourcemap: "inline",
    logLevel: "error",
    alias: { "react-native": "react-native-web", "@": resolve(import.meta.dirname, "../../src") },
    mainFields: ["browser", "module", "main"],
    resolveExtensions: [".web.tsx", ".web.ts", ".web.js", ".tsx", ".ts", ".jsx", ".js", ".mjs", ".json"],
    loader: { ".js": "jsx", ".ttf": "dataurl", ".png": "dataurl", ".jpg": "dataurl", ".mp3": "dataurl" },
    plugins: [{ name: "no Node", setup: withoutNode }],
    define: {
      __DEV__: "true",
      global: "globalThis",
      "process.env.NODE_ENV": '"development"',
      "process.env.EXPO_OS": '"web"',
      "process.env": "{}",
    },
  });
  const html = `<!doctype html><meta charset="utf-8">
    <style>html, body, #root { height: 100%; margin: 0; overflow: hidden } #root { display: flex }</style>
    <div id="root"></div><script src="page.js"></script>`;
  await writeFile(join(folder, "page.html"), html);
}

/** Some packages carry code for a server, too. It never runs here. */
function withoutNode({ onResolve, onLoad }) {
  onResolve({ filter: /^node:/ }, ({ path }) => ({ path, namespace: "node" }));
  onLoad({ filter: /./, namespace: "node" }, () => ({ contents: "export class AsyncLocalStorage {}" }));
}
