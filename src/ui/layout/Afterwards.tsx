import { type ReactNode, useDeferredValue } from "react";

/** For what nobody sees at first: it is drawn once all around it shows. */
export const Afterwards = ({ children }: { children: ReactNode }) => useDeferredValue(true, false) && children;
