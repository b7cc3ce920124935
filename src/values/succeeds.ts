import { ignore } from "./ignore";

/** Resolves with whether the work came to a good end. A failure goes to `onFailure`. */
export const succeeds = (work: Promise<unknown>, onFailure: (failure: unknown) => void = ignore): Promise<boolean> =>
  work.then(
    () => true,
    (failure) => {
      onFailure(failure);
      return false;
    },
  );
