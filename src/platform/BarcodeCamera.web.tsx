import { useRef, useState } from "react";
import { asyncTimeout } from "@/values/wait";
import type { BarcodeCameraProps } from "./contracts";
import { useCameraVideo } from "./useCameraVideo.web";

/** The browser's own reader of barcodes, where it has one. */
declare class BarcodeDetector {
  static getSupportedFormats(): Promise<string[]>;
  detect(source: HTMLVideoElement): Promise<{ rawValue: string; format: string }[]>;
}

const PAUSE = 150;

/** Shows what the camera sees, and hands over each barcode in it. */
export function BarcodeCamera({ front, qr = false, onCode, renderProblem }: BarcodeCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [problem, setProblem] = useState<string | null>(null);
  const wanted = useRef({ qr, onCode });
  wanted.current = { qr, onCode };

  const read = async (seen: HTMLVideoElement, isOver: () => boolean) => {
    setProblem(null);
    const detector = await openDetector().catch(() => null);
    if (!detector) return setProblem(NO_READER);
    while (!isOver()) {
      const codes = await detector.detect(seen).catch(() => []);
      for (const { rawValue, format } of codes) {
        const { qr, onCode } = wanted.current;
        if (!isOver() && (format === "qr_code") === qr) onCode(rawValue);
      }
      await asyncTimeout(PAUSE);
    }
  };
  useCameraVideo(video, {
    front,
    onReady: read,
    onAbsent: (isRefused) => setProblem(isRefused ? REFUSED : NO_CAMERA),
  });

  const transform = front ? "scaleX(-1)" : undefined; // as in a mirror, or one moves the code the wrong way
  return (
    <>
      <video ref={video} muted playsInline style={{ width: "100%", height: "100%", objectFit: "cover", transform }} />
      {problem && renderProblem(problem)}
    </>
  );
}

const NO_CAMERA = "This browser has no camera to use. Use a scanner.";
const REFUSED = "The camera can't be used. Allow this page to use it in the browser's settings.";
const NO_READER = "The reader of codes could not be loaded. Check the connection, or use a scanner.";

/** Some browsers have a reader that knows no kind of code. */
async function openDetector(): Promise<BarcodeDetector> {
  const formats = "BarcodeDetector" in globalThis ? await BarcodeDetector.getSupportedFormats() : [];
  return formats.includes("qr_code") ? new BarcodeDetector() : new (await import("./codeReader.web")).BarcodeDetector();
}
