import type { AlertButton, SystemAlert } from "./contracts";

const DOUBLE_TAP_MS = 350;

/**
 * A modal dialog of the browser itself: it lies above the app's own dialogs, keeps the keyboard inside, closes on
 * Escape and gives the focus back.
 */
export const systemAlert: SystemAlert = (title, message, buttons = [{ text: "OK" }], onDismiss) => {
  if (typeof document === "undefined") return onDismiss?.(); // nobody is there to answer
  prepare();
  const dialog = document.createElement("dialog");
  dialog.className = "system-alert";
  dialog.setAttribute("role", "alertdialog");
  dialog.ariaLabel = title;
  dialog.append(textElement("h2", title));
  if (message) dialog.append(textElement("p", message));
  const row = dialog.appendChild(document.createElement("div"));
  for (const button of buttons) row.append(buttonElement(button, () => answer(button.onPress)));

  const before = document.activeElement as HTMLElement | null;
  const answer = (then?: () => void) => {
    dialog.remove();
    changed = performance.now();
    before?.focus(); // the browser's own way back, with `close()`, leaves a text field that takes no typing
    then?.();
  };
  dialog.addEventListener("cancel", (event) => {
    event.preventDefault();
    answer(onDismiss);
  });
  dialog.addEventListener("click", (event) => {
    const isBeside = event.target === dialog; // its content covers it wholly
    if (isBeside && event.timeStamp - changed > DOUBLE_TAP_MS) answer(onDismiss); // or nobody has read it
  });
  document.body.append(dialog);
  dialog.showModal();
  changed = performance.now();
};

/** When an alert came or went last. */
let changed = Number.NEGATIVE_INFINITY;

/**
 * The second tap of a double tap was meant for what lay there before: it closes no alert that nobody has read, and taps
 * nothing that has come to light under one.
 */
function refuseStray(event: MouseEvent): void {
  if (event.detail < 2 || event.timeStamp - changed > DOUBLE_TAP_MS) return;
  event.preventDefault();
  event.stopPropagation();
}

function textElement(tag: "h2" | "p", text: string): HTMLElement {
  const element = document.createElement(tag);
  element.textContent = text;
  return element;
}

function buttonElement({ text, style }: AlertButton, onClick: () => void): HTMLElement {
  const element = document.createElement("button");
  element.textContent = text;
  element.className = style ?? "default";
  element.addEventListener("click", onClick);
  return element;
}

/** Once a page. */
function prepare(): void {
  if (document.getElementById("system-alert")) return;
  addEventListener("click", refuseStray, { capture: true });
  const style = document.createElement("style");
  style.id = "system-alert";
  style.textContent = `
    .system-alert { border: 0; padding: 0; border-radius: 12px; width: min(420px, calc(100vw - 48px)); color: #181818;
      font: 16px/1.45 DMSans_500Medium, system-ui, sans-serif; font-synthesis: none; box-shadow: 0 24px 64px rgb(0 0 0 / 0.3); }
    .system-alert::backdrop { background: rgb(0 0 0 / 0.45); }
    .system-alert h2 { margin: 0; padding: 24px 24px 0; font: 600 19px/1.3 DMSans_600SemiBold, system-ui; }
    .system-alert p { margin: 0; padding: 8px 24px 0; color: #5b5b5b; white-space: pre-line; overflow-wrap: anywhere; }
    .system-alert div { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 12px; padding: 24px; }
    .system-alert button { min-width: 88px; min-height: 44px; padding: 0 18px; border: 0; border-radius: 12px;
      font: 600 16px DMSans_600SemiBold, system-ui; color: #fff; background: #5660ed; cursor: pointer; }
    .system-alert button.cancel { color: #181818; background: #ececec; }
    .system-alert button.destructive { background: #b3261e; }
    .system-alert button:focus-visible { outline: 3px solid #438abe; outline-offset: 2px; }`;
  document.head.append(style);
}
