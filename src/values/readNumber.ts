/** A typed number, 0 or more; null for a text that is anything else. */
export const readNumber = (text: string): number | null =>
  /^(\d+\.?\d*|\.\d+)$/.test(text.trim()) ? Number(text) : null;
