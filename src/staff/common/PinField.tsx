import { type ComponentProps, useEffect, useRef } from "react";
import { ModalText } from "@/ui/fields/ModalText";
import { dialogStyles } from "./StaffDialog";

/** Takes a PIN, and hides it. With `takesFocus` the keyboard comes up once its dialog stands. */
export function PinField({ takesFocus, ...props }: ComponentProps<typeof ModalText> & { takesFocus?: boolean }) {
  const field = useRef<ModalText>(null);
  useEffect(() => {
    const timer = takesFocus ? setTimeout(() => field.current?.focus(), 100) : undefined;
    return () => clearTimeout(timer);
  }, [takesFocus]);
  return (
    <ModalText
      ref={field}
      placeholder="1234"
      keyboardType="number-pad"
      secureTextEntry
      autoComplete="off"
      containerStyle={dialogStyles.field}
      {...props}
    />
  );
}
