/** An iPad says the same of a device that is off and of one that the app isn't allowed to reach. */
export class HiddenNetwork extends Error {
  constructor() {
    super("is it on? If so, allow this app in the iPad's Settings › Privacy & Security › Local Network");
  }
}
