/** What is wrong with the text of a discount or fee on the whole cart: dollars, or a percentage of at least 1. */
export const checkAmount =
  (isPercent: boolean) =>
  (text: string): string | null => {
    if (!text.trim()) return "Price is required.";
    if (!isPercent) return null;
    const percentage = Number(text);
    if (!Number.isFinite(percentage)) return "Price must be a number.";
    return percentage < 1 ? "Price must be a positive number." : null;
  };
