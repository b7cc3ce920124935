/** An iPad hides the local network from apps that aren't allowed to see it, and tells neither them nor the user. */
export const ALLOW_NETWORK = "allow this app in the iPad's Settings › Privacy & Security › Local Network";

/** An iPad says the same of a device that is off and of one that the app isn't allowed to reach. */
export class HiddenNetwork extends Error {
  constructor() {
    super(`is it on? If so, ${ALLOW_NETWORK}`);
  }
}
