import { createContext, useContext, useLayoutEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { Picture } from "@/platform/Picture";
import { COLORS, ERROR } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";

/** After so long the paper comes without it. */
const PATIENCE = 4000;

/** What the snapshot around waits for. None on the screen. */
export const LoadingPictures = createContext<Promise<void>[] | null>(null);

/** How many dots of the paper a unit of the layout becomes, for what has to fall on whole ones. */
export const DotsPerUnit = createContext(1);

/**
 * A picture in a view that may be printed: the snapshot waits for it. One that doesn't load leaves its place blank on
 * paper, and says so on the screen.
 */
export function PrintedPicture({ uri, width, height }: { uri: string; width: number; height: number }) {
  const loading = useContext(LoadingPictures);
  const [failed, setFailed] = useState<string | null>(null);
  const settle = useRef(() => {});

  useLayoutEffect(() => {
    if (!loading) return;
    const timer = setTimeout(() => setFailed(uri), PATIENCE);
    loading.push(
      new Promise((resolve) => {
        settle.current = () => {
          clearTimeout(timer);
          resolve();
        };
      }),
    );
    return () => settle.current();
  }, [loading, uri]);
  useLayoutEffect(() => {
    if (failed !== null) settle.current();
  }, [failed]);

  if (failed !== uri) {
    return <Picture {...{ uri, width, height }} onLoad={() => settle.current()} onError={() => setFailed(uri)} />;
  }
  if (loading) return <View style={{ width, height }} />;
  return (
    <View style={[styles.missing, { minWidth: width, minHeight: height }]}>
      <TaveText style={styles.text}>Picture not loaded</TaveText>
    </View>
  );
}

const styles = StyleSheet.create({
  missing: { alignItems: "center", justifyContent: "center", borderWidth: 1, borderColor: COLORS.BORDER },
  text: { fontSize: 12, fontWeight: "400", color: ERROR },
});
