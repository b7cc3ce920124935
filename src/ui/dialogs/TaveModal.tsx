import type { ReactNode } from "react";
import { Frame } from "./Frame";
import { Grabber } from "./Grabber";
import { Sheet, type SheetProps } from "./Sheet";

interface Props extends Omit<SheetProps, "children"> {
  /** Over the whole width. */
  full?: boolean;
  /** A function is called only while the sheet is open. */
  children?: ReactNode | (() => ReactNode);
}

/** A tall sheet over the products that leaves the cart in sight. */
export class TaveModal extends Frame<Props> {
  override render() {
    const { full, children, ...props } = this.props;
    const inset = full ? { top: 42, bottom: 12, left: 12, right: 12 } : { top: 42, bottom: 12, right: 300 };
    return (
      <Sheet ref={this.sheet} inset={inset} backdropOpacity={0} {...props}>
        {() => (
          <>
            <Grabber />
            {typeof children === "function" ? children() : children}
          </>
        )}
      </Sheet>
    );
  }
}
