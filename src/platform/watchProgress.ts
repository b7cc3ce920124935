/** A printer can accept a connection and then stop reading: nothing else would ever end the job. */
const STALLED = 30_000;

/** Calls `onStall` once `moved` hasn't been called for too long, unless `stop` comes first. */
export function watchProgress(onStall: () => void) {
  let timer = setTimeout(onStall, STALLED);
  let isStopped = false;
  return {
    moved() {
      clearTimeout(timer);
      if (!isStopped) timer = setTimeout(onStall, STALLED);
    },
    stop() {
      isStopped = true;
      clearTimeout(timer);
    },
  };
}
