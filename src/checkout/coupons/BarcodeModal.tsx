import { Component, createRef } from "react";
import { Viewfinder } from "@/register/scanner/Viewfinder";
import { getPeerServer } from "@/running";
import { tellCompanion } from "@/store/tellCompanion";
import { FullModal } from "@/ui/dialogs/FullModal";

/** Scans a coupon's QR code, with the camera or on the customer's device. */
export class BarcodeModal extends Component {
  private readonly sheet = createRef<FullModal>();
  private onScan?: (code: string) => void;
  /** Since it was opened: the camera reports a code again and again. */
  private readonly seen = new Set<string>();
  private subscription: string | undefined;
  override state = { front: false };

  override componentDidMount() {
    this.subscription = getPeerServer()?.on("code", (code) => this.take(String(code ?? "")));
  }

  override componentWillUnmount() {
    if (this.subscription) getPeerServer()?.off("code", this.subscription);
  }

  open = (onScan: (code: string) => void) => {
    this.seen.clear();
    this.onScan = onScan;
    tellCompanion("scan", "coupon"); // the camera scans all the same
    this.sheet.current?.open();
  };

  private take(code: string) {
    this.seen.add(code);
    this.onScan?.(code);
    this.sheet.current?.close();
  }

  override render() {
    const { front } = this.state;
    const flip = () => this.setState({ front: !front });
    return (
      <FullModal ref={this.sheet} title="Scan Coupon" buttonText="Flip Camera" onPress={flip}>
        {() => <Viewfinder qr front={front} onCode={(code) => this.seen.has(code) || this.take(code)} />}
      </FullModal>
    );
  }
}
