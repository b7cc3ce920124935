import { ActivityIndicator } from "react-native";

/** What every platform draws for "small". */
const SMALL = 20;

export const Spinner = ({ color, size = SMALL }: { color: string; size?: number }) => (
  <ActivityIndicator
    size="small"
    color={color}
    aria-label="Loading"
    style={{ width: size, height: size, transform: [{ scale: size / SMALL }] }}
  />
);
