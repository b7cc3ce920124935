const { getDefaultConfig } = require("expo/metro-config");

const config = getDefaultConfig(__dirname);
// A module runs when it is first used, not when the app starts: on a slow tablet that is half a second sooner.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });
config.resolver.assetExts.push("wasm"); // the reader of codes, for browsers without one
module.exports = config;
