// Runs in the page. Answers with the first nonsense that shows, and the taps that led to it.
// `onward` matches the buttons that lead through a sale: by chance alone hardly any would be finished.
// biome-ignore-all lint/performance/useDomNodeTextContent: only what is drawn counts
globalThis.tapAround = async (taps, seed, pin, onward) => {
  // The same seed gives the same row of choices, so a run can be repeated as far as the page
  // answers alike. A seed of 0 would hold the state at 0, and every choice would be the first.
  let state = seed * 7919;
  // Gives a whole number from 0 to `below` - 1. The state stays under 2 ** 31 - 1, so the fraction
  // never reaches 1, and its product with 48271 stays small enough for a double to hold exactly.
  const random = (below) => {
    state = (state * 48_271) % (2 ** 31 - 1);
    return Math.floor((state / 2 ** 31) * below);
  };
  // An empty list gives undefined, which the `??` chain and the check for a missing target below
  // rely on.
  const any = (list) => list[random(list.length)];
  const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));
  const texts = [
    pin,
    pin,
    "1",
    "0",
    "12.5",
    "2065550001",
    "Ada",
    "-",
    " ",
    "Wolfeschlegelsteinhausenbergerdorff & <b>",
  ];
  const phones = ["2065550004", "4155550162", "2062340199"];
  /** What leaves the screen, or ends the app. */
  const spared =
    /^Menu$|Log ?out|Restart|Crash|Kiosk Mode|Enter Display|Enter Front|^Enter$|Channel|Production|Staging|Beta|Regression/i;
  const nameOf = (element) => element.ariaLabel || element.textContent || element.placeholder || "";
  // Asks what is drawn at the middle of the element, so one that is covered by a dialog or
  // scrolled out of the window doesn't count.
  const isInReach = (element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return width > 2 && element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  const controls =
    "input:not([type=file]), textarea, button, [role=button], [role=tab], [role=radio], [role=checkbox], [role=switch]";
  const trail = [];
  /** A finger in a hurry: its second tap meets what the first has brought there. */
  const tapTwice = async (target) => {
    // Measured before the first tap, which may move the target or remove it.
    const { x, y, width, height } = target.getBoundingClientRect();
    const place = { clientX: x + width / 2, clientY: y + height / 2, bubbles: true, cancelable: true };
    target.dispatchEvent(new MouseEvent("click", { ...place, detail: 1 }));
    await pause(any([0, 40, 150]));
    const hit = document.elementFromPoint(place.clientX, place.clientY);
    const next = hit?.closest(controls) ?? hit;
    // The second tap lands on whatever is there now, so that has to be checked against `spared`
    // again.
    if (next && !spared.test(nameOf(next))) hit.dispatchEvent(new MouseEvent("click", { ...place, detail: 2 }));
  };

  for (let tap = 0; tap < taps; tap++) {
    const lock = document.querySelector("input[aria-label='Employee pin']");
    const inReach = [...document.querySelectorAll(controls)].filter(isInReach);
    // In about half the rounds a button that leads onward is preferred. Fields that already hold a
    // value are passed over.
    const leading = random(2) ? undefined : any(inReach.filter((it) => onward?.test(nameOf(it)) && !it.value));
    const target = lock ?? leading ?? any(inReach.filter((it) => !spared.test(nameOf(it))));
    const press = (key, on) => {
      for (const type of ["keydown", "keyup"]) on.dispatchEvent(new KeyboardEvent(type, { key, bubbles: true }));
    };
    if (!target || random(25) === 0) {
      trail.push("Escape");
      press("Escape", document.activeElement);
    } else if (target.matches("input, textarea")) {
      const text = lock || target.type === "password" ? pin : any(leading ? phones : texts);
      trail.push(`${nameOf(target)} = ${text}`);
      target.focus();
      target.select();
      // Replaces the selected text by way of the browser's editing, so the page gets its input
      // events as if somebody typed.
      document.execCommand("insertText", false, text);
      if (random(2)) press("Enter", target);
    } else if (leading && nameOf(leading) === "Clear") {
      const keys = ["Clear", ...any(phones)];
      trail.push(keys.join(""));
      for (const key of keys) {
        document.querySelector(`[aria-label="${key}"]`)?.click();
        await pause(20);
      }
    } else {
      trail.push(nameOf(target).slice(0, 30));
      // A question whether to restart is answered with "No".
      if (!/Restart Required/.test(document.body.innerText) || nameOf(target) === "No") {
        if (random(4)) target.click();
        else await tapTwice(target);
      }
      // From 300 pixels up to 599 down, so more often downwards.
      if (random(6) === 0) target.closest("[style*=overflow], [class*=r-overflowY]")?.scrollBy(0, random(900) - 300);
    }
    await pause(any([20, 20, 60, 300]));
    const nonsense = /.{0,40}(NaN|undefined|\bnull\b|Invalid Date|\[object |Oops, looks like).{0,40}/.exec(
      document.body.innerText,
    );
    if (nonsense) return [`"${nonsense[0]}" after ${trail.slice(-8).join(" › ")}`];
  }
  return [];
};
