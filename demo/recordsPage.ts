// `npm run records` writes docs/records.md: the records that docs/requests.md names, as src/records has them.

import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { definitions } from "./records";

const docs = join(__dirname, "../docs");
const page = join(docs, "records.md");

const HEAD = `# Records

What the requests and events of [requests.md](requests.md) hold, by name. Written by \`npm run records\` from the types that the app itself is built with, so don't change it here.

A field with a \`?\` may lack, one with \`| null\` may be null; all others are always there. More fields may come than a record names: a ticket's are kept, and its receipt can print them.
`;

/** A field that the app has for itself; its comment says so. */
const OWN = / {2}\/\*\* Only here:[^\n]*\*\/\n(?: {2}\w[^\n]*\n)/g;

export function recordsPage(): string {
  const all = definitions();
  const texts = new Map<string, string>();
  const collect = (text: string): void => {
    for (const name of new Set(text.match(/\b[A-Z]\w+\b/g))) {
      const definition = all.get(name);
      if (!definition || texts.has(name)) continue;
      const clean = definition.text
        .replace(OWN, "")
        .replace(/^export /m, "")
        .trim();
      texts.set(name, definition.file === "requests.md" ? "" : clean);
      collect(clean);
    }
  };
  const requests = readFileSync(join(docs, "requests.md"), "utf8");
  for (const [code] of requests.matchAll(/```.*?```|`[^`]+`/gs)) collect(code);
  const records = [...texts].filter(([, text]) => text).sort(([a], [b]) => a.localeCompare(b));
  return [HEAD, ...records.map(([name, text]) => `## ${name}\n\n\`\`\`ts\n${text}\n\`\`\`\n`)].join("\n");
}

export const isCurrent = () => readFileSync(page, "utf8") === recordsPage();

if (require.main === module) writeFileSync(page, recordsPage());
