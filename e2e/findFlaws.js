// Runs in the page. Gives what somebody in front of it can't read or reach: words that are broken in the middle, and
// texts and buttons beyond the edge of the glass where nobody can scroll to them.
globalThis.findFlaws = () => {
  const scene = [...document.querySelectorAll("[role=dialog]")].at(-1) ?? document.body;
  const isSeen = (element) =>
    element.checkVisibility({ visibilityProperty: true }) &&
    !element.closest("[inert], [aria-hidden=true], .leaflet-container, script, style"); // a map goes on beyond its edge
  const canScroll = (element, size, overflow) =>
    element !== null &&
    ((element[`scroll${size}`] > element[`client${size}`] && /auto|scroll/.test(getComputedStyle(element)[overflow])) ||
      canScroll(element.parentElement, size, overflow));
  const isOutside = (element, { left, top, right, bottom }) =>
    ((left < -1 || right > innerWidth + 1) && !canScroll(element, "Width", "overflowX")) ||
    ((top < -1 || bottom > innerHeight + 1) && !canScroll(element, "Height", "overflowY"));

  const flaws = [];
  for (const button of scene.querySelectorAll("[role=button], [role=tab], [role=switch]"))
    if (isSeen(button) && isOutside(button, button.getBoundingClientRect()))
      flaws.push(`outside: ${button.ariaLabel ?? button.textContent}`);

  const texts = document.createTreeWalker(scene, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode;
    if (!isSeen(parentElement)) continue;
    for (const { 0: word, index } of data.matchAll(/[^\s–-]+/g)) {
      range.setStart(texts.currentNode, index);
      range.setEnd(texts.currentNode, index + word.length);
      const [first, ...more] = range.getClientRects();
      // The rest of a line that ends in an ellipsis lies beyond it, unseen.
      const line = [parentElement, parentElement.parentElement].find(
        (it) => getComputedStyle(it).textOverflow === "ellipsis",
      );
      if (more.some(({ top }) => top > first.top + first.height / 2)) flaws.push(`broken: ${word}`);
      else if (first && isOutside(parentElement, line?.getBoundingClientRect() ?? first))
        flaws.push(`outside: ${word}`);
    }
  }
  return flaws;
};
