import { Component, createRef } from "react";
import { CardCamera } from "@/platform/CardCamera";
import { CameraFrame, renderProblem } from "@/register/scanner/Viewfinder";
import { FullModal } from "@/ui/dialogs/FullModal";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { findCardNumber } from "@/values/cardNumbers";

type Scan = { action: "scanned"; payload: { number: string } } | { action: "canceled" };

/** Reads the number off a card that is held to the camera. */
export class CardScanner extends Component {
  private readonly sheet = createRef<FullModal>();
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
      <FullModal ref={this.sheet} title="Scan Card" hideButton onClose={() => this.answer({ action: "canceled" })}>
        {() => (
          <CameraFrame>
            <UntilLock end={() => this.sheet.current?.close()} />
            <CardCamera onText={this.read} renderProblem={renderProblem} />
          </CameraFrame>
        )}
      </FullModal>
    );
  }
}
