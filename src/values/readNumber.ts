/** A typed number, 0 or more; null for a text that is anything else, or a barcode, which has eight digits or more. */
export const readNumber = (text: string): number | null =>
  /^(\d{1,7}(\.\d*)?|\.\d+)$/.test(text.trim()) ? Number(text) : null;
