import type { CardProcessorProps } from "./contracts";

/** Its SDKs exist on tablets only. */
export const CardProcessor = ({ children }: CardProcessorProps) => children;
