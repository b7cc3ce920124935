import { Component, createRef } from "react";
import type { Sheet } from "./Sheet";

/** A shape of dialog: a sheet of its own size, place and header, opened and closed by its owner. */
export abstract class Frame<Props = object, State = object> extends Component<Props, State> {
  protected readonly sheet = createRef<Sheet>();

  open = () => this.sheet.current?.open();
  close = () => this.sheet.current?.close();
  isOpen = () => this.sheet.current?.isOpen() ?? false;
}
