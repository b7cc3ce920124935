import { AppConfig } from "@/backoffice/config";
import { device } from "@/platform/device";

const keys = AppConfig.codePush[device.os];

/** Where this kind of device can get its updates from. */
export const channels = [
  { label: "Live", value: keys.Production },
  { label: "Staging", value: keys.Staging },
  { label: "Regression", value: keys.Regression },
  { label: "Beta", value: keys.Beta },
];
