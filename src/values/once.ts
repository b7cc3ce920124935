/** Runs it at the first call, and gives all calls that one result. After a failure the next call runs it again. */
export function once<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let result: Promise<Result> | undefined;
  return () => {
    result ??= run().catch((failure) => {
      result = undefined;
      throw failure;
    });
    return result;
  };
}
