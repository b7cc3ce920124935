import { WrenText } from "../text/WrenText";

/** One row of a wheel. */
export const PickerItem = ({ label }: { label: string }) => (
  <WrenText size={19} height={28} medium text="center" lines={1}>
    {label}
  </WrenText>
);
