/** For support to read: the back office's whole reply, or why there was none. */
export const describeFailure = (failure: unknown): string =>
  failure instanceof Error ? failure.message : JSON.stringify(failure);
