import { useWindowDimensions } from "react-native";
import { useIsUpright } from "@/ui/layout/windowShape";

/** Of a tile with the room around it: narrower, the names would be set in the smallest type. */
const LEAST_WIDTH = 84;
/** The share of an upright window that the pages and the cart leave to the products. */
const SHARE = 0.38;

/** The tiles of a row: as many as the café has chosen, but on an upright tablet only those whose names can be read. */
export function useColumns(chosen: number): number {
  const { width } = useWindowDimensions();
  return useIsUpright() ? Math.min(chosen, Math.max(2, Math.floor((width * SHARE) / LEAST_WIDTH))) : chosen;
}
