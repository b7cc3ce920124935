const { getDefaultConfig } = require("expo/metro-config");
const { readBackOffice } = require("./release/settings");

readBackOffice(process.env); // whichever command builds the app comes by here
const config = getDefaultConfig(__dirname);
// A module runs when it is first used, not when the app starts: on a slow tablet that is half a second sooner.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });
config.resolver.assetExts.push("wasm"); // the reader of codes, for browsers without one
// A module is kept as it was built, with that build's settings in it: others need it built anew.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith("EXPO_PUBLIC_"))
    .sort(),
);
module.exports = config;
