import type { FindLabelPrinters, PublishService, SearchAdvice, UnpublishService } from "./contracts";

export const publishZeroconfService: PublishService = () => {};
export const unpublishZeroconfService: UnpublishService = () => {};
export const searchAdvice: SearchAdvice = null;

/** A page can't listen to the network: its own server says which label printers are switched on. */
export const findLabelPrinters: FindLabelPrinters = (onFound, onError) => {
  const search = new AbortController();
  fetch("/labelers", { signal: search.signal })
    .then((reply) => reply.json())
    .then(onFound, (failure) => search.signal.aborted || onError(failure));
  return () => search.abort();
};
