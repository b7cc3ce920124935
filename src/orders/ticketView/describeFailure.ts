/** The end of an alert's text: for support to read, the back office's whole reply, or what to do when there was none. */
export const describeFailure = (failure: unknown): string =>
  failure instanceof Error ? ". The back office did not answer. Please try again." : JSON.stringify(failure);
