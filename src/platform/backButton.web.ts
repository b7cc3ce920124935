const handlers: (() => boolean)[] = [];

/** Escape does what the tablet's back button does. The handler added last comes first; one that returns true has dealt with it. */
export function onBackButton(handle: () => boolean): () => void {
  if (!handlers.length) document.addEventListener("keydown", goBack, true); // text fields keep their keys from whoever comes later
  handlers.push(handle);
  return () => {
    handlers.splice(handlers.lastIndexOf(handle), 1);
    if (!handlers.length) document.removeEventListener("keydown", goBack, true);
  };
}

function goBack(event: KeyboardEvent): void {
  if (event.key !== "Escape" || event.isComposing) return;
  if ((event.target as Element).closest("dialog")) return; // the browser's own dialogs take it themselves
  if (handlers.findLast((handle) => handle())) event.preventDefault();
}
