const TestEnvironment = require("../tests/environment");

/** Where a test has failed, the harness tells what it has left on the screen. */
module.exports = class extends TestEnvironment {
  handleTestEvent({ name }) {
    if (name === "test_start") this.global.hasFailed = false;
    if (name === "test_fn_failure") this.global.hasFailed = true;
  }
};
