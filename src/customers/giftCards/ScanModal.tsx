/*
 * Turns a camera reading into a promise: open shows the viewfinder and keeps the promise's
 * resolver, and close settles it with the code that was read.
 */
import { Component, createRef } from "react";
import { Viewfinder } from "@/register/scanner/Viewfinder";
import { Modal } from "@/ui/dialogs/Modal";

/** Reads one barcode with the back camera. */
export class ScanModal extends Component {
  private readonly modal = createRef<Modal>();
  /**
   * Does nothing until the first open. Each open replaces it, so an earlier promise that is still
   * waiting stays pending.
   */
  private resolve = (_code: string) => {};

  /** Closed without a reading, it never resolves. */
  open = () => {
    this.modal.current?.open();
    return new Promise<string>((resolve) => {
      this.resolve = resolve;
    });
  };

  close = (code: string) => {
    this.resolve(code);
    this.modal.current?.close();
  };

  override render() {
    return (
      <Modal ref={this.modal} header={{ label: "Scan Card" }} backTimes max>
        {() => <Viewfinder front={false} onCode={this.close} />}
      </Modal>
    );
  }
}
