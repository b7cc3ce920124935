// A tablet for Jest, with what lies outside the app: the network, and the demo back office in plain Node.
const ReactNativeEnvironment = require("@react-native/jest-preset/jest/react-native-env");
const tsx = require("tsx/cjs/api");

/** With a single worker, Jest leaves Node trying endings like ".native.ts": the demo would get the tablet's sides. */
function loadDemo(file) {
  for (const ending of Object.keys(require.extensions)) if (/^\.\w+\./.test(ending)) delete require.extensions[ending];
  return tsx.require(`../../demo/${file}.ts`, __filename);
}

module.exports = class extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    this.global.outside = {
      fetch,
      loadDemo,
      /** What outlives a restart of the app. */
      disk: {},
      /** Where the made-up addresses of the printers lead. */
      ports: new Map(),
      /** What announces itself on the local network. */
      services: [],
    };
  }
};
