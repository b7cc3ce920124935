/** Does what can wait until somebody sees what is being drawn. */
export const onceShown = (work: () => void) => void requestAnimationFrame(() => setTimeout(work));
