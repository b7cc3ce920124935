/*
 * Replaces the whole navigation history with the landing page.
 */
import { getContentContainer } from "@/running";

export const showLanding = () =>
  getContentContainer()?.reset({ index: 0, routes: [{ name: "Entry", params: { screen: "Landing" } }] });
