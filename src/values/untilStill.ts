/** Reads once more where something newer has come meanwhile: nobody knows whether the answer has it. */
export async function untilStill<Found>(look: () => unknown, read: () => Promise<Found>): Promise<Found> {
  const before = look();
  const found = await read();
  return look() === before ? found : untilStill(look, read);
}
