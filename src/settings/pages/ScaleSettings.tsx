/*
 * Manages the one scale remembered for this device. The setting holds it as JSON text, and its
 * presence decides what is shown: the stored scale with a button to remove it, or the scales
 * passed in with buttons to connect. Connecting writes the text and removing writes null, so the
 * view changes with the setting and no separate connected flag is kept.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/**
 * The three fields that are written to the setting. They are picked out one by one when
 * connecting, so further properties on a found object don't get stored.
 */
interface Scale {
  id: string;
  name: string;
  type: string;
}

/** No kind of scale is searched for yet, which is why the menu doesn't lead here: `found` is for that search. */
export function ScaleSettings({ found = [] }: { found?: Scale[] }) {
  const [stored, save] = useSetting("STAR_SCALE", true);
  const [isScanning, setScanning] = useState(false);
  return (
    <SettingsGroup label="Bluetooth Scale" description="Setup and connect a bluetooth scale to this device.">
      <SettingsSection title="Scale Setup" description="Settings for the bluetooth scale">
        {stored ? (
          <ScaleRow scale={readScale(String(stored))} action="Remove" onPress={() => save(null)} />
        ) : (
          <>
            {found.map(({ id, name, type }) => (
              <ScaleRow
                key={id}
                scale={{ id, name, type }}
                action="Connect"
                onPress={() => save(JSON.stringify({ id, name, type }))}
              />
            ))}
            <TaveButton loading={isScanning} onPress={() => setScanning(true)}>
              Scan for Scales
            </TaveButton>
          </>
        )}
      </SettingsSection>
    </SettingsGroup>
  );
}

/**
 * Takes a partial scale because stored text may lack fields. `join` turns an undefined entry into
 * empty text, so a scale with just a name still gives three lines, the first and last of them
 * blank.
 */
const ScaleRow = ({ scale, action, onPress }: { scale: Partial<Scale>; action: string; onPress: () => void }) => (
  <View style={styles.row}>
    <TaveText style={styles.text}>{[scale.id, scale.name, scale.type].join("\n")}</TaveText>
    <TaveButton onPress={onPress}>{action}</TaveButton>
  </View>
);

/** One that can't be read can still be removed. */
function readScale(text: string): Partial<Scale> {
  // Parsing throws on malformed text, and this runs during rendering, so an error let through
  // would take down the page along with its Remove button.
  try {
    // The text "null" parses without an error, but reading `id` from null would then throw in the
    // row; the fallback object prevents that.
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", marginBottom: SPACE.XL },
  text: { flex: 1, fontSize: 18, fontWeight: "400" },
});
