import { useState } from "react";
import { type SettingKey, type SettingValue, settingText } from "@/records/settings";
import { SettingsInput, type SettingsInputProps } from "./SettingsInput";
import { useSetting } from "./useSetting";

interface Props<OfDevice extends boolean>
  extends Omit<SettingsInputProps, "value" | "onChangeText" | "onSubmitEditing" | "onEnter" | "onLeave" | "isUnsaved"> {
  /** The setting it shows and saves. */
  iKey: SettingKey<OfDevice>;
  /** Of this device instead of the location. */
  device?: OfDevice;
  /** Saves whenever typing ends, and not only on the submit key. */
  savesOnLeave?: boolean;
  /** A tap into it empties it, for a new text. */
  emptiesOnFocus?: boolean;
  /** How the stored value is written in the field. */
  toText?: (stored: SettingValue | undefined) => string;
  /** Whether a text may be typed; else the field keeps the one it has. */
  takes?: (text: string) => boolean;
  /** What a text is saved as. Undefined refuses it: say why in here. */
  toValue?: (text: string) => SettingValue | undefined;
  onSaved?: (value: SettingValue) => void;
}

/** A setting that is typed. It starts with the stored value; changes made elsewhere leave its text alone. */
export function SettingsField<OfDevice extends boolean = false>(props: Props<OfDevice>) {
  const {
    iKey,
    device,
    savesOnLeave,
    emptiesOnFocus,
    toText = settingText,
    takes,
    toValue = String,
    onSaved,
    ...input
  } = props;
  const [stored, save] = useSetting(iKey, device);
  const [text, setText] = useState(() => toText(stored));
  const [saved, setSaved] = useState(text);
  const submit = async () => {
    const value = toValue(text);
    if (value === undefined || !(await save(value))) return;
    setSaved(text);
    onSaved?.(value);
  };
  return (
    <SettingsInput
      {...input}
      value={text}
      isUnsaved={!savesOnLeave && text !== saved && !(emptiesOnFocus && text === "")}
      onEnter={emptiesOnFocus ? () => setText("") : undefined}
      onChangeText={(typed) => (takes?.(typed) ?? true) && setText(typed)}
      // Never both: the submit key leaves the field, too.
      {...(savesOnLeave ? { onLeave: submit } : { onSubmitEditing: submit })}
    />
  );
}
