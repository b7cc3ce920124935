const { TestEnvironment } = require("jest-environment-node");

/** What the app would do later, such as another try in half a minute, ends with the tests: it kept Jest's workers alive. */
module.exports = class extends TestEnvironment {
  timers = new Set();

  async setup() {
    await super.setup();
    for (const name of ["setTimeout", "setInterval"]) {
      const set = this.global[name];
      this.global[name] = (...args) => {
        const timer = set(...args);
        if (this.isOver) clearTimeout(timer);
        else this.timers.add(timer);
        return timer;
      };
    }
  }

  async teardown() {
    this.isOver = true;
    for (const timer of this.timers) clearTimeout(timer);
    await super.teardown();
  }
};
