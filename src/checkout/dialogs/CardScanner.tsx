import { Component, createRef } from "react";
import { CardCamera } from "@/platform/CardCamera";
import { findCardNumber } from "@/values/cardNumbers";
import { CameraSheet } from "../CameraSheet";

type Scan = { action: "scanned"; payload: { number: string } } | { action: "canceled" };

/** Reads the number off a card that is held to the camera. */
export class CardScanner extends Component {
  private readonly sheet = createRef<CameraSheet>();
  private answer = (_: Scan) => {};

  scan = () =>
    new Promise<Scan>((resolve) => {
      this.answer = resolve;
      this.sheet.current?.open();
    });

  private readonly read = (texts: string[]) => {
    const number = findCardNumber(texts);
    if (!number) return;
    this.answer({ action: "scanned", payload: { number } });
    this.sheet.current?.close();
  };

  override render() {
    return (
      <CameraSheet ref={this.sheet} title="Scan Card" width={444} onClose={() => this.answer({ action: "canceled" })}>
        {(camera) => <CardCamera {...camera} onText={this.read} />}
      </CameraSheet>
    );
  }
}
