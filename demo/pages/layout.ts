// The look that the counter's pages share. They work without a script; with it they follow what happens by themselves.

import { escapeHtml } from "../counter/paper";
import { isLocalhost } from "../ownPage";

/** Markup: what a template inserts is escaped unless it is markup itself. */
export class Html {
  /**
   * render passes this text on without escaping it, so whoever calls the constructor directly
   * answers for what is in it. Text from outside belongs in an html template instead.
   */
  constructor(readonly text: string) {}
}

/**
 * false, null and undefined are here so that a template can say "condition && markup", and arrays
 * so that it can take the result of a map. true is not: a bare condition has to choose its text. 0
 * is a number and gets printed, so a length needs a comparison before "&&".
 */
type Part = Html | string | number | false | null | undefined | Part[];

/**
 * Turns one inserted value into text. The order of the checks counts: lists and markup have to be
 * picked out before the last line, which makes a string of whatever is left and escapes it.
 */
const render = (part: Part): string => {
  // String() on a list would put commas between its items and lose their markup. Each item goes
  // through render again, so lists may be nested, and an empty one gives "".
  if (Array.isArray(part)) return part.map(render).join("");
  // Without this, a template within a template would come out as "[object Object]".
  if (part instanceof Html) return part.text;
  // The loose comparison catches undefined as well as null. Testing for any falsy value instead
  // would swallow a 0, such as the number of redemptions of an unused coupon.
  return part === false || part == null ? "" : escapeHtml(String(part));
};

/**
 * There is always one more text than there are parts, so the last text meets undefined, which
 * renders as "". With "a" inserted between <b> and </b>, the first step gives "<b>a" and the
 * second "</b>".
 */
export const html = (texts: TemplateStringsArray, ...parts: Part[]): Html =>
  new Html(texts.map((text, at) => text + render(parts[at])).join(""));

/**
 * The navigation, in the order shown. page compares its path with the first item of each pair
 * exactly, so a page is marked as current only if it passes the very same string.
 */
const links = [
  ["/", "App"],
  ["/messages", "Messages"],
  ["/reader", "Card Reader"],
  ["/coupons", "Coupons"],
  ["/printers", "Printers"],
  ["/orders", "Other Systems"],
  ["/errors", "Error Reports"],
  ["/faults", "Trouble"],
];

/**
 * Each key becomes both a name below localhost and the name of the browser tab, so it has to be
 * fit for a host name. Clicking a link again reuses that tab instead of opening another.
 */
const tablets = { register: "Second Register", kitchen: "Kitchen", display: "Display", kiosk: "Kiosk" };

/** To a browser, every address is a device of its own. These lead here only on the machine that the café runs on. */
function moreTablets(host: string): Html | false {
  // "localhost:6969" gives the name "localhost" and the port "6969". A host without a port means
  // 80, the default for http.
  const [name = "", port = "80"] = host.split(":");
  // The links keep the port that this page was reached by, so that they lead to the same café:
  // from port 6969, the kitchen is at kitchen.localhost:6969. This list hides the outer one of the
  // same name.
  const links = Object.entries(tablets).map(
    ([tablet, label]) => html`<a href="http://${tablet}.localhost:${port}/" target="${tablet}">${label}</a>`,
  );
  // Names below localhost pass as well, so the links also show when the page is opened as
  // kitchen.localhost. With a network address or no host the result is false, which renders as
  // nothing.
  return isLocalhost(name) && html`<span class="tablets">More tablets:${links}</span>`;
}

/**
 * Gives the whole document as a string, ready to send. The title is escaped, while the body is
 * Html and goes in as it is. The script replaces what is inside main and nothing else, so whatever
 * should follow events belongs in the body, not in the navigation. The aria-current attribute is
 * wrapped in Html because a plain string would be escaped.
 */
export const page = (path: string, title: string, body: Html, host = ""): string =>
  html`<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title} · Marigold Café</title>
<link rel="stylesheet" href="/demo/style.css">
<script src="/demo/follow.js" defer></script>
</head>
<body>
<nav><b>Marigold Café</b>${links.map(
    ([to, label]) => html`<a href="${to}" ${path === to && new Html('aria-current="page"')}>${label}</a>`,
  )}${moreTablets(host)}</nav>
<main>${body}</main>
</body>
</html>`.text;

/**
 * Takes milliseconds since 1970. The words are fixed when the page is rendered; they move on in an
 * open page because the script keeps fetching it.
 */
export const ago = (date: number): string => {
  const minutes = Math.floor((Date.now() - date) / 60_000);
  // Rounding down makes 59 seconds 0 minutes, and 90 seconds 1. A date slightly ahead of this
  // clock gives a negative number and also ends here.
  if (minutes < 1) return "just now";
  // From 60 minutes on it is the full date and time, in the time zone of the machine that renders
  // the page.
  return minutes < 60 ? `${minutes} min ago` : new Date(date).toLocaleString("en-US");
};

/** Takes over the page's newer content, but never under somebody's typing. */
export const script = `
const update = async () => {
  if (document.hidden || document.activeElement?.matches("input, select")) return;
  const text = await fetch(location.href).then((reply) => reply.text()).catch(() => null);
  if (text) show(text);
};
let shown = document.querySelector("main").innerHTML;
const show = (text) => {
  const next = new DOMParser().parseFromString(text, "text/html").querySelector("main").innerHTML;
  if (next !== shown) document.querySelector("main").innerHTML = shown = next;
};
document.addEventListener("submit", async (event) => {
  event.preventDefault();
  const { action, method } = event.target;
  const values = new URLSearchParams(new FormData(event.target, event.submitter));
  const reply = await fetch(action, { method, body: values });
  history.replaceState(null, "", reply.url);
  show(await reply.text());
});
setInterval(update, 700);
`;

/**
 * One sheet for all these pages. Forms have "display: contents", so their fields take part in the
 * row around them. On a printed strip, --w and --h are the scale of enlarged text and --n its
 * number of characters: 10 characters at double width take 20 of the 48 columns. The outer box has
 * to reserve that room itself, because a transform enlarges the inner text without moving its
 * neighbours. The strip is a size container, so that cqw in the paper's font follows the strip's
 * width and not the window's.
 */
export const style = `
:root { --accent: #5660ed; --ink: #212121; --soft: #6b6e76; --line: #e3e4ea; --red: #c0392b; --green: #1f9d6b; }
* { box-sizing: border-box; }
body { margin: 0; background: #f3f4f8; color: var(--ink); font: 16px/1.45 "DM Sans", system-ui, sans-serif; }
nav { display: flex; flex-wrap: wrap; gap: 4px 20px; align-items: center; padding: 14px 28px; background: white;
  border-bottom: 1px solid var(--line); }
nav b { margin-right: 12px; }
nav a { padding: 6px 0; color: var(--soft); text-decoration: none; }
nav a[aria-current] { color: var(--accent); font-weight: 600; box-shadow: 0 2px var(--accent); }
nav .tablets { display: flex; gap: 14px; align-items: center; margin-left: auto; color: var(--soft); font-size: 14px; }
nav .tablets a { color: var(--accent); }
main { max-width: 1180px; margin: 0 auto; padding: 28px; }
h1 { margin: 0 0 4px; font-size: 26px; }
h2 { margin: 0; font-size: 18px; }
.hint { margin: 0 0 24px; color: var(--soft); }
.row { display: flex; flex-wrap: wrap; gap: 24px; align-items: flex-start; }
.box { padding: 20px; background: white; border-radius: 14px; box-shadow: 0 1px 3px #0000001a; }
.empty { padding: 48px; color: var(--soft); text-align: center; }
button, select, input { min-height: 44px; padding: 8px 16px; border: 1px solid var(--line); border-radius: 10px;
  background: white; color: inherit; font: inherit; }
button { cursor: pointer; font-weight: 600; }
button:hover { border-color: var(--accent); }
button.main { border-color: var(--accent); background: var(--accent); color: white; }
button.danger { color: var(--red); }
button:disabled { opacity: .4; cursor: default; }
:focus-visible { outline: 3px solid #5660ed66; outline-offset: 2px; }
form { display: contents; }
table { width: 100%; border-collapse: collapse; }
td, th { padding: 10px 12px 10px 0; border-bottom: 1px solid var(--line); text-align: left; vertical-align: top; }
pre { overflow: auto; max-height: 300px; margin: 8px 0 0; font-size: 13px; white-space: pre-wrap; overflow-wrap: anywhere; }

.phone { width: 340px; padding: 18px; background: white; border-radius: 28px; box-shadow: 0 8px 30px #0000001f; }
.phone h2 { padding-bottom: 12px; border-bottom: 1px solid var(--line); text-align: center; }
.bubble { width: fit-content; max-width: 270px; margin: 14px 0 0; padding: 10px 14px; background: #e9eaf2;
  border-radius: 18px 18px 18px 4px; white-space: pre-line; }
.bubble mark { background: none; color: var(--accent); font-size: 28px; font-weight: 700; letter-spacing: 3px; }
.bubble.own { margin-left: auto; background: var(--accent); border-radius: 18px 18px 4px 18px; color: white; }
.bubble.own + small { display: block; text-align: right; }
.customer { display: flex; flex-wrap: wrap; gap: 12px; align-items: center; margin-bottom: 24px; }
.customer h2 { width: 100%; }
.customer [name=text] { flex: 1; min-width: 200px; }
.phone small { margin-left: 6px; color: var(--soft); }

.terminal { width: 300px; padding: 18px 18px 34px; background: #24262e; border-radius: 34px;
  box-shadow: 0 18px 40px #00000040, inset 0 0 0 2px #3a3d48; }
.screen { display: flex; flex-direction: column; gap: 10px; align-items: center; justify-content: center;
  min-height: 330px; padding: 20px; background: white; border-radius: 20px; text-align: center; }
.screen .amount { font-size: 44px; font-weight: 700; }
.screen.ok { background: var(--green); color: white; }
.screen.no { background: var(--red); color: white; }
.screen .tips { display: grid; grid-template-columns: 1fr 1fr; gap: 8px; width: 100%; }
.screen ul { width: 100%; margin: 0; padding: 0; font-size: 14px; list-style: none; }
.screen li { display: flex; justify-content: space-between; gap: 8px; text-align: left; }
/* As high as the reader: with its last button, it fits a small laptop. */
.wallet { display: grid; gap: 12px; width: 290px; }
.card { width: 100%; height: 98px; padding: 14px 18px; border: 0; border-radius: 14px; color: white; text-align: left;
  transition: transform .15s; }
.card:hover:enabled { transform: translateY(-3px); }
.card b { display: block; font-size: 17px; }
.card span { display: block; margin-top: 18px; font-weight: 400; letter-spacing: 2px; }
.card.tipping { background: linear-gradient(120deg, #5660ed, #8f7bf2); }
.card.overcapture { background: linear-gradient(120deg, #ec7a3c, #f2b35a); }
.card.plain { background: linear-gradient(120deg, #2c7a7b, #4fb6a0); }
.handheld { width: 270px; }
.handheld .hint:last-child { margin: 16px 0 0; font-size: 14px; }
.gestures { display: grid; gap: 8px; margin-top: 12px; text-align: center; }
.gestures b { font-size: 32px; }
.declined { margin: 0; color: var(--red); font-weight: 600; }
.keyed { max-width: 614px; margin-top: 24px; }
.keyed .hint { margin-bottom: 8px; }
.coupon { width: 204px; text-align: center; }
.coupon p { margin: 0 0 8px; }
.coupon small { color: var(--soft); }
.tabs { display: flex; flex-wrap: wrap; gap: 8px; margin-bottom: 24px; }
.tabs a { padding: 9px 16px; border-radius: 99px; background: white; color: inherit; text-decoration: none; }
.tabs a[aria-current] { background: var(--ink); color: white; }

.printer { flex: 1 1 340px; min-width: 0; max-height: 76vh; overflow-y: auto; }
.printer header { display: grid; gap: 10px; padding: 14px 18px;
  background: #2c2e36; border-radius: 14px 14px 6px 6px; color: white; }
.printer header small { color: #b6b8c2; }
.printer select { width: 100%; color: var(--ink); }
.slot { height: 8px; margin: 0 18px; background: #14151a; border-radius: 0 0 4px 4px; }
.strip { margin: 0 18px 22px; padding: 16px 14px 22px; background: #fffefa; color: #222; container-type: inline-size; }
.strip.cut { clip-path: polygon(0 0, 100% 0, 100% calc(100% - 6px), 95% 100%, 90% calc(100% - 6px), 85% 100%,
  80% calc(100% - 6px), 75% 100%, 70% calc(100% - 6px), 65% 100%, 60% calc(100% - 6px), 55% 100%, 50% calc(100% - 6px),
  45% 100%, 40% calc(100% - 6px), 35% 100%, 30% calc(100% - 6px), 25% 100%, 20% calc(100% - 6px), 15% 100%,
  10% calc(100% - 6px), 5% 100%, 0 calc(100% - 6px)); }
/* As large as 48 columns fit. */
.strip .paper { width: 48ch; margin: 0 auto; font: 3.42cqw/1.3 "DejaVu Sans Mono", Menlo, Consolas, monospace; }
.strip p { min-height: calc(1.3em * var(--h, 1)); margin: 0; white-space: pre; }
.strip .center { text-align: center; }
.strip .right { text-align: right; }
.strip .bold { font-weight: 700; }
.strip .underline { text-decoration: underline; }
.strip .italic { font-style: italic; }
.strip .reverse { background: #222; color: white; }
.strip .sized { display: inline-block; width: calc(var(--n) * var(--w) * 1ch); height: calc(1.3em * var(--h));
  text-align: left; vertical-align: bottom; }
.strip .sized i { display: inline-block; font-style: inherit; transform: scale(var(--w), var(--h));
  transform-origin: 0 0; }
.strip img { display: inline-block; }
.roll { width: fit-content; max-width: calc(100% - 36px); margin: 0 auto; padding: 8px; background: #e9dfc4; }
.roll.cut { margin-bottom: 10px; box-shadow: 0 1px 3px #0003; }
.roll img { display: block; max-width: 100%; padding: 6px; background: white; border-radius: 8px; box-sizing: border-box; }
.kick { margin: 0 18px 12px; padding: 10px 14px; background: #fff3d6; border-radius: 10px; }
.time { margin: 12px 18px 4px; color: var(--soft); font-size: 13px; }
`;
