import { type RefObject, useEffect, useRef } from "react";

interface Camera {
  /** The camera on the side of the screen; else the one on the back. */
  front: boolean;
  /** In pixels. The browser chooses without one, and takes the nearest that it has. */
  width?: number;
  /** Once the video shows it. `isOver` says whether that has ended. */
  onReady: (video: HTMLVideoElement, isOver: () => boolean) => void;
  /** There is none, or somebody has refused it to the page. */
  onAbsent: (isRefused: boolean) => void;
}

/** Shows what a camera sees in a video, for as long as the component is there. */
export function useCameraVideo(video: RefObject<HTMLVideoElement | null>, { front, width, ...listeners }: Camera) {
  const report = useRef(listeners);
  report.current = listeners;
  useEffect(() => {
    let isOver = false;
    let stream: MediaStream | undefined;
    const stop = () => {
      for (const track of stream?.getTracks() ?? []) track.stop();
    };
    const start = async () => {
      const facingMode = front ? "user" : "environment";
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode, width } });
      if (isOver || !video.current) return stop();
      video.current.srcObject = stream;
      await video.current.play();
      report.current.onReady(video.current, () => isOver);
    };
    start().catch(({ name }) => isOver || report.current.onAbsent(name === "NotAllowedError"));
    return () => {
      isOver = true;
      stop();
    };
  }, [front, width, video]);
}
