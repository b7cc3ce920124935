/** Fills a list with bytes that nobody can guess. */
export { getRandomValues } from "expo-crypto";
