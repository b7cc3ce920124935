import type { CardCameraProps } from "./contracts";

/** A browser has nothing that reads text in a picture without sending it away. */
export const canReadCards = (): boolean => false;

export const CardCamera = (_: CardCameraProps) => null;
