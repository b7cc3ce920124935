// Once nothing is left open, a worker ends at once. By itself, Node first gives back piece by piece what all its tests
// have loaded. That took over a second, and Jest complains of tests that leave something open after half of one.
process.once("beforeExit", () => process.exit());
