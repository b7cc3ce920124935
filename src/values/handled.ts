/** The same promise. Whoever doesn't care how it ends may drop it: its failure then isn't an unhandled one. */
export function handled<Result>(promise: Promise<Result>): Promise<Result> {
  promise.catch(() => {});
  return promise;
}
