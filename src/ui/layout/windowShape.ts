import { useWindowDimensions } from "react-native";

/** Narrower than this, a list and a record side by side leave each other no room for whole words. */
const LEAST_WIDTH = 720;

export const isNarrow = (width: number) => width < LEAST_WIDTH;

/** Whether the window is that of a small tablet held upright. */
export const useIsNarrow = () => isNarrow(useWindowDimensions().width);

export function useIsUpright(): boolean {
  const { width, height } = useWindowDimensions();
  return width < height;
}
