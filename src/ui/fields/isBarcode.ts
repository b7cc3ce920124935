/** A scanner types eight digits or more into an amount, and submits them with its closing key. */
export const isBarcode = (text: string): boolean => /^\d{8}/.test(text);

export const TOO_MUCH = "That is too much. Was it a barcode?";
