/*
 * Wraps the patron card in a modal that is opened with a patron and closed by the card's back
 * button.
 */
import { Component, createRef } from "react";
import type { Patron } from "@/records/customers";
import type { FullCenterModal } from "@/ui/dialogs/FullCenterModal";
import { CardModal } from "../cardParts";
import PatronCard from "./PatronCard";

/** A patron's profile above a sale or a saved ticket. Each opening loads it anew. */
export class PatronCardModal extends Component<object, { patron: Patron | null }> {
  /**
   * Null until the first opening, and nothing is drawn inside until then.
   */
  override state = { patron: null as Patron | null };
  private readonly modal = createRef<FullCenterModal>();

  open = (patron: Patron) => {
    this.setState({ patron });
    this.modal.current?.open();
  };

  close = () => this.modal.current?.close();

  override render() {
    const { patron } = this.state;
    // The key makes a different patron a new card, so no profile or open order of the one before
    // can show through.
    return (
      <CardModal ref={this.modal}>
        {(scrollRef) =>
          patron && <PatronCard key={patron.ID} patron={patron} scrollRef={scrollRef} onBack={this.close} />
        }
      </CardModal>
    );
  }
}
