import type { ClaimDevice } from "./contracts";

/** The system runs an app once. */
export const claimDevice: ClaimDevice = async () => {};
