import { type ComponentProps, type Ref, useEffect, useImperativeHandle, useRef } from "react";
import { StyleSheet } from "react-native";
import { focusSoon } from "./focusSoon";
import { ModalText } from "./ModalText";
import { useHandover } from "./useHandover";

interface Props extends ComponentProps<typeof ModalText> {
  /** It has the keyboard as soon as it shows: a PIN is typed without looking. */
  takesFocus?: boolean;
  ref?: Ref<ModalText>;
}

/** Takes a PIN, hides it, and forgets it when the register locks: the next person could send it. */
export function PinField({ takesFocus, ref, ...props }: Props) {
  const field = useRef<ModalText>(null);
  useImperativeHandle(ref, () => field.current!);
  useEffect(() => {
    if (takesFocus) focusSoon(field, 100);
  }, [takesFocus]);
  useHandover(() => {
    props.onChangeText?.("");
    props.options?.setFieldValue(props.name ?? "", "");
  });
  return (
    <ModalText
      ref={field}
      placeholder="1234"
      keyboardType="number-pad"
      secureTextEntry
      autoComplete="off"
      containerStyle={styles.field}
      {...props}
    />
  );
}

const styles = StyleSheet.create({ field: { marginTop: 0 } });
