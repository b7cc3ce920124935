import type { TextProps } from "react-native";
import { TaveText } from "@/ui/text/TaveText";

/** A text in a view that may be printed. Paper doesn't grow with the size of text that is set on the tablet. */
export const PrintedText = (props: TextProps) => <TaveText {...props} allowFontScaling={false} />;
