import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

export type Load = "loading" | "failed" | "done";

/** Stands in the place of a list that isn't there: an empty one would say that nothing is set up. */
export const NotLoaded = ({ load, what, onRetry }: { load: Load; what: string; onRetry: () => void }) => (
  <View style={styles.place}>
    {load === "loading" ? (
      <Spinner color={COLORS.ACCENT} size={48} />
    ) : (
      <>
        <TaveText role="alert" style={styles.text}>
          {what} could not be loaded.
        </TaveText>
        <TaveButton alt onPress={onRetry}>
          Try Again
        </TaveButton>
      </>
    )}
  </View>
);

const styles = StyleSheet.create({
  place: { minHeight: 140, alignItems: "center", justifyContent: "center", gap: SPACE.L },
  text: { fontSize: 18, fontWeight: "400", textAlign: "center" },
});
