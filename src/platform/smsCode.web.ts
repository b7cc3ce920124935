/** Here the system itself offers the code above the keyboard; only Android hands messages to apps. */
export const onTextMessage =
  (_handle: (text: string) => void): (() => void) =>
  () => {};
