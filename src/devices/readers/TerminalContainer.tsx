import { useEffect } from "react";
import { useReaderSdk } from "@/platform/readerSdk";
import { ReaderKeeper } from "./ReaderKeeper";

/** Keeps the Bluetooth card reader of the register, or of the self-order stand, connected while it is mounted. */
export function TerminalContainer({ entry }: { entry?: "kiosk" }) {
  const sdk = useReaderSdk();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the SDK's operations stay the same
  useEffect(() => {
    const keeper = new ReaderKeeper(sdk, entry);
    keeper.start();
    return () => keeper.end();
  }, [entry]);
  return null;
}
