/*
 * Describes the running update in four lines of text. It asks the platform once, after the first
 * render, and draws nothing until an update has been reported.
 */
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { getMode } from "@/backoffice/config";
import type { RunningUpdate } from "@/platform/contracts";
import { updates } from "@/platform/updates";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { channels } from "./channels";

/** Which update the app runs; nothing while it is the version that was installed. */
export function VersionInformation() {
  const [update, setUpdate] = useState<RunningUpdate | null>(null);
  // `void` keeps the promise from being returned, as React takes an effect's result for its
  // clean-up function. A failure is ignored and leaves `update` null, so the section stays away.
  useEffect(() => void updates.describe().then(setUpdate, ignore), []);
  if (!update) return null;
  // The lines also serve as React keys, and their differing prefixes keep them distinct even if
  // two values are equal. A key that is in no channel leaves the deployment blank.
  const lines = [
    `Target: ${update.appVersion}`,
    `Deployment: ${channels.find(({ value }) => value === update.key)?.label ?? ""}`,
    `Version Label: ${update.label}`,
    `Config Mode: ${getMode()}`,
  ];
  return (
    <SettingsSection title="VERSION INFORMATION" description="Advanced versioning information">
      {lines.map((line) => (
        <TaveText key={line} style={styles.line}>
          {line}
        </TaveText>
      ))}
    </SettingsSection>
  );
}

const styles = StyleSheet.create({ line: { fontSize: 18, lineHeight: 28, fontWeight: "400" } });
