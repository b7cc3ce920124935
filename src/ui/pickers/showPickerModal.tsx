import { showModal } from "../dialogs/showModal";
import { PickerModal } from "./PickerModal";
import type { PickerEntry, PickerType } from "./pickerWheels";

/** Asks for a value on wheels: those of a type, or one of the given entries. Resolves with null without "Done". */
export const showPickerModal = (wheels: PickerType | PickerEntry[], value: unknown = null) =>
  showModal<PickerModal>(
    (props) => <PickerModal {...props} {...(typeof wheels === "string" ? { type: wheels } : { data: wheels })} />,
    (picker) => picker.open(value),
  );
