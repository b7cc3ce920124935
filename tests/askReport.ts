import { findKnown } from "../demo/requests";
import type { Demo } from "../demo/server";

/** The reply, or the code of the refusal. Of what is asked each report gets the fields that it has: some take no locations. */
export async function askReport(demo: Demo, name: string, asked: object) {
  const { shapes } = findKnown("general", "POST", `report/${name}`)!;
  const body = Object.entries(asked).filter(([field]) => shapes.some((shape) => shape.has(field)));
  const reply = await demo.ask("POST", `report/${name}`, Object.fromEntries(body));
  return reply.success ? reply.data : reply.error;
}
