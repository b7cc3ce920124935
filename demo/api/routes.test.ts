/*
 * Looks up each route of the table among the documented requests, as a general one or one of
 * tickets.
 */
import { findKnown } from "../requests";
import { table } from "./routes";

test("answers nothing that docs/requests.md doesn't have: nobody could ask for it", () => {
  const isKnown = ({ method, segments }: (typeof table)[0]) =>
    findKnown("general", method, segments.join("/")) ?? findKnown("tickets", method, segments.join("/"));
  const stray = table.filter((route) => !isKnown(route));
  // Compared as texts, so a failure names the stray routes.
  expect(stray.map(({ method, segments }) => `${method} ${segments.join("/")}`)).toEqual([]);
});
