import type { ReactNode } from "react";
import { Frame } from "./Frame";
import { Grabber } from "./Grabber";
import { Sheet } from "./Sheet";

interface Props {
  /** Wider: less free room at the sides. */
  tightLayout?: boolean;
  children?: ReactNode;
}

/** A large sheet with free room on either side. */
export class FullCenterModal extends Frame<Props> {
  override render() {
    const side = this.props.tightLayout ? 25 : 100;
    return (
      <Sheet ref={this.sheet} inset={{ top: 30, bottom: 18, left: side, right: side }}>
        <Grabber />
        {this.props.children}
      </Sheet>
    );
  }
}
