// These services have no test double for the tablet side; the browser's runs here as well.
jest.mock("@/platform/fileStorage", () => require("@/platform/fileStorage.web"));
jest.mock("@/platform/sounds", () => require("@/platform/sounds.web"));
jest.mock("@/platform/tcp", () => require("@/platform/tcp.web"));
jest.mock("@/platform/readerSdk", () => require("@/platform/readerSdk.web"));
jest.mock("@/platform/random", () => require("@/platform/random.web"));
