type Ask = (title: string, message?: string) => Promise<true>;

const nobodyAnswers: Ask = () => Promise.reject();
let ask = nobodyAnswers;

/** The app's dialogs lie above the store: while they can be drawn, they name the way to themselves. Returns the end of it. */
export function setAsk(show: Ask): () => void {
  ask = show;
  return () => {
    if (ask === show) ask = nobodyAnswers;
  };
}

/**
 * Asks a question. "Yes" resolves; "No" rejects without a value, and so does leaving it unanswered. It is a dialog of the
 * app's own: the system's lie above the register's lock, and could be answered there.
 */
export const confirmAlert: Ask = (title, message) => ask(title, message);
