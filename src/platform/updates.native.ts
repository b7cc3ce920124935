import { flush } from "@sentry/react-native";
import { reloadAppAsync } from "expo";
import {
  channel,
  checkForUpdateAsync,
  fetchUpdateAsync,
  isEmbeddedLaunch,
  isEnabled,
  reloadAsync,
  manifest as running,
  runtimeVersion,
  setUpdateRequestHeadersOverride,
  updateId,
} from "expo-updates";
import { getPeerServer } from "@/running";
import { asyncTimeout } from "@/values/wait";
import type { Updates } from "./contracts";

/** The update server answers by the channel that the device follows. */
const follow = (key: string | null) => setUpdateRequestHeadersOverride(key ? { "expo-channel-name": key } : null);

/** What whoever published an update has said about it. */
const metadataOf = (manifest: object | undefined) =>
  (manifest && "metadata" in manifest ? (manifest.metadata ?? {}) : {}) as Record<string, unknown>;

export const updates: Updates = {
  async check(key) {
    if (!isEnabled) return null; // a development build
    follow(key);
    const { isAvailable, manifest } = await checkForUpdateAsync();
    if (!isAvailable) return null;
    const metadata = metadataOf(manifest);
    return { isMandatory: metadata.mandatory === true || metadata.mandatory === "true" };
  },
  async download(key) {
    follow(key);
    await fetchUpdateAsync();
  },
  async restart() {
    getPeerServer()?.close();
    await Promise.race([flush(), asyncTimeout(2000)]); // what was reported just now would be lost
    await (isEnabled ? reloadAsync() : reloadAppAsync());
  },
  async describe() {
    if (!isEnabled || isEmbeddedLaunch || !updateId) return null;
    return { appVersion: runtimeVersion ?? "", key: channel, label: String(metadataOf(running).label ?? updateId) };
  },
};
