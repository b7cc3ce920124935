/**
 * A scanner types eight digits or more into an amount, and submits them with its closing key. No amount has as many: money
 * ends below $100,000.
 */
export const isBarcode = (text: string, dollars?: boolean): boolean =>
  /^\d{8}/.test(dollars ? text.replace(/\D/g, "") : text);

export const TOO_MUCH = "That is too much. Was it a barcode?";
