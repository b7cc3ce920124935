const Sequencer = require("@jest/test-sequencer").default;

/** The kinds of tests, those with the longest files first. The journeys' site is being built while the tablets run. */
const ORDER = ["android", "ios", "days", "journeys", "components", "unit"];
const place = ({ context }) => ORDER.indexOf(context.config.displayName.name);

/** Jest starts the files that took longest first, and in a fresh clone, where it knows no times, the largest. */
module.exports = class extends Sequencer {
  sort(tests) {
    const sorted = super.sort(tests); // notes the times, too
    return sorted.some(({ duration }) => duration) ? sorted : sorted.sort((a, b) => place(a) - place(b));
  }
};
