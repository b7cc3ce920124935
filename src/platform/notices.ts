/** A message: whoever reads it can only say so. */
interface Notice {
  title: string;
  message?: string;
  /** What its one button says. */
  button: string;
  onRead?: () => void;
}

type Tell = (notice: Notice) => void;
let tell: Tell | null = null;

/** The app's dialogs lie above the platform: while they can be drawn, they show the messages. Returns the end of it. */
export function setTell(show: Tell): () => void {
  tell = show;
  return () => {
    if (tell === show) tell = null;
  };
}

/** Says whether the app can show it. */
export function tellInApp(notice: Notice): boolean {
  tell?.(notice);
  return tell !== null;
}
