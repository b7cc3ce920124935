import { exampleEmployees, exampleLocation } from "@/records/examples";
import type { Employee } from "@/records/shop";

const { manager, barista, cook } = exampleEmployees;

/** They appear in the past alone, so they have no PIN. */
const like = (colleague: Employee, ID: number, FULL_NAME: string): Employee => ({
  ...colleague,
  ID,
  FULL_NAME,
  PIN: "",
});

const HARBOR = { early: barista, kitchen: cook, late: manager, relief: like(barista, 34, "Sam Whitlock") };
const MILL = {
  early: like(barista, 41, "Yara Haddad"),
  kitchen: like(cook, 42, "Piet Janssen"),
  late: like(manager, 43, "Odette Bain"),
  relief: like(barista, 44, "Luca Ferraro"),
};

export type Post = "early" | "kitchen" | "late";

/** Whose day off it was, seven days round. The early shift has only one, and so runs into overtime. */
const DAYS_OFF: (Post | undefined)[] = ["late", undefined, undefined, "early", "kitchen", "kitchen", "late"];

/** Who held a post so many days ago. */
export function onDuty(location: number, ago: number, post: Post): Employee {
  const crew = location === exampleLocation.ID ? HARBOR : MILL;
  return ago && DAYS_OFF[ago % 7] === post ? crew.relief : crew[post];
}
