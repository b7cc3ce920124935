/** Waits for what the back office, a printer or the store will come to hold, however busy the machine is. */
export async function until(condition: () => unknown, patience = 90_000): Promise<void> {
  const end = Date.now() + patience;
  while (!(await condition())) {
    if (Date.now() > end) throw new Error(`It never came to this: ${condition}`);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
}
