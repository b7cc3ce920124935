/** Fills a list with bytes that nobody can guess. */
export const getRandomValues = (bytes: Uint8Array<ArrayBuffer>) => crypto.getRandomValues(bytes);
