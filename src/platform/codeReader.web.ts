// For browsers that can't read codes by themselves. It is large: load it when it is needed.
import { BarcodeDetector, prepareZXingModule } from "barcode-detector/ponyfill";

// From the app's own server: left to itself it would come from the internet.
prepareZXingModule({ overrides: { locateFile: () => require("zxing-wasm/reader/zxing_reader.wasm") } });

export { BarcodeDetector };
