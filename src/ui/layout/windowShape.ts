// Asked of the width alone: in a browser the on-screen keyboard takes from the height.
import { useWindowDimensions } from "react-native";

/** Whether a list and a record side by side would leave each other no room for whole words. */
export const isNarrow = (width: number) => width < 720;

/** Whether the window is that of a small tablet held upright. */
export const useIsNarrow = () => isNarrow(useWindowDimensions().width);

/** Whether it is that of a usual tablet held upright, or of a smaller one. */
export const useIsUpright = () => useWindowDimensions().width < 900;
