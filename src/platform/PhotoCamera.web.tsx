/*
 * Plays the browser's camera in a video element, and on `take` copies the current frame to a
 * canvas and returns it as a JPEG.
 */
import { useImperativeHandle, useRef } from "react";
import type { PhotoCameraProps } from "./contracts";
import { useCameraVideo } from "./useCameraVideo.web";

/** Shows what the camera sees, and takes a photo of it. */
export function PhotoCamera({ front, onStatus, ref }: PhotoCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  useCameraVideo(video, { front, width: 1920, onReady: () => onStatus("ready"), onAbsent: () => onStatus("absent") });

  useImperativeHandle(ref, () => ({
    async take() {
      const seen = video.current!;
      // The canvas gets the size of the stream's frame, not of the element on the page, so the
      // photo keeps the full resolution.
      const canvas = Object.assign(document.createElement("canvas"), {
        width: seen.videoWidth,
        height: seen.videoHeight,
      });
      canvas.getContext("2d")!.drawImage(seen, 0, 0);
      // The path is a data URL that holds the picture itself.
      return { path: canvas.toDataURL("image/jpeg") };
    },
  }));

  // Mirrors only the preview: `drawImage` ignores the element's CSS, so the photo comes out
  // unmirrored.
  const mirror = front ? "scaleX(-1)" : undefined;
  return <video ref={video} muted playsInline style={{ width: "100%", height: "100%", transform: mirror }} />;
}
