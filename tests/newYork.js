const { TestEnvironment } = require("jest-environment-node");

const { TZ } = process.env;

/** For what depends on a day on which the clocks change. */
module.exports = class extends TestEnvironment {
  constructor(...settings) {
    process.env.TZ = "America/New_York";
    super(...settings);
  }

  async teardown() {
    if (TZ === undefined) delete process.env.TZ;
    else process.env.TZ = TZ;
    await super.teardown();
  }
};
