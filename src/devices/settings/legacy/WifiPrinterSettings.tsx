import { LegacyPrinters } from "./LegacyPrinters";

/** A page for the legacy printers alone. The menu doesn't list it: "Printer Settings" holds the same. */
export const WifiPrinterSettings = () => (
  <LegacyPrinters
    title="Printer Settings"
    description="While we recommend using the ticket screens, you can enable device specific printer settings here."
  />
);
