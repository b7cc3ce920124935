// A journey waits for a browser and a server: it may take longer than a plain test.
jest.setTimeout(120_000);
