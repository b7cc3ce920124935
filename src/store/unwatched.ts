import { ignore } from "@/values/ignore";
import type { Thunk } from "./reducer";

/** The same work, for which nobody has to wait: only who does hears of its failure. */
export const unwatched =
  (work: Thunk<Promise<void>>): Thunk<Promise<void>> =>
  (dispatch) => {
    const done = dispatch(work);
    done.catch(ignore);
    return done;
  };
