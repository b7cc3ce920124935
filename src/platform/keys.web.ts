/** What react-native-web draws as a plain box, which a browser presses with Enter alone. */
const plain = ["checkbox", "menuitem", "option", "radio", "switch", "tab"].map((role) => `[role=${role}]`).join();

/** Makes the space bar press whatever can be pressed, and a key that is held down press once. Returns the end of it. */
export function pressWithKeys(): () => void {
  document.addEventListener("keydown", press, true);
  return () => document.removeEventListener("keydown", press, true);
}

function press(event: KeyboardEvent): void {
  const button = document.activeElement; // a scanner's keys take the focus away: they press nothing
  if (!(button instanceof HTMLElement) || button !== event.target) return;
  if (event.key === "Enter" && event.repeat && button.matches("button")) event.preventDefault();
  if (event.key === " " && button.matches(plain)) {
    event.preventDefault(); // it would scroll
    if (!event.repeat) button.click();
  }
}
