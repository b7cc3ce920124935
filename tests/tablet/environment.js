// A tablet for Jest, with what lies outside the app: the network, and the demo back office in plain Node.
const ReactNativeEnvironment = require("@react-native/jest-preset/jest/react-native-env");
const tsx = require("tsx/cjs/api");

module.exports = class extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    this.global.outside = {
      fetch,
      loadDemo: (file) => tsx.require(`../../demo/${file}.ts`, __filename),
      /** What outlives a restart of the app. */
      disk: {},
      /** Where the made-up addresses of the printers lead. */
      ports: new Map(),
      /** What announces itself on the local network. */
      services: [],
    };
  }
};
