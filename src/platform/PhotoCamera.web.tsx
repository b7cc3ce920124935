import { useEffect, useImperativeHandle, useRef } from "react";
import type { PhotoCameraProps } from "./contracts";

/** Shows what the camera sees, and takes a photo of it. */
export function PhotoCamera({ front, onStatus, ref }: PhotoCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const report = useRef(onStatus);
  report.current = onStatus;

  useEffect(() => {
    let isOver = false;
    let stream: MediaStream | undefined;
    const stop = () => stream?.getTracks().map((track) => track.stop());
    const start = async () => {
      const facingMode = front ? "user" : "environment";
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode, width: { ideal: 1920 } } });
      if (isOver || !video.current) return stop();
      video.current.srcObject = stream;
      await video.current.play();
      report.current("ready");
    };
    start().catch(() => isOver || report.current("absent"));
    return () => {
      isOver = true;
      stop();
    };
  }, [front]);

  useImperativeHandle(ref, () => ({
    async take() {
      const seen = video.current!;
      const canvas = Object.assign(document.createElement("canvas"), {
        width: seen.videoWidth,
        height: seen.videoHeight,
      });
      canvas.getContext("2d")!.drawImage(seen, 0, 0);
      return { path: canvas.toDataURL("image/jpeg") };
    },
  }));

  const mirror = front ? "scaleX(-1)" : undefined;
  return <video ref={video} muted playsInline style={{ width: "100%", height: "100%", transform: mirror }} />;
}
