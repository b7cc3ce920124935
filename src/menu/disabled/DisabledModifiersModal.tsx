/*
 * Lists the switched-off modifier groups in a modal. The connected component hands the store's
 * products to `listDisabledGroups` whenever the modal's content renders, and `DisabledTiles` shows
 * the result, so a group that is switched on again drops out as soon as the store has it.
 */
import { Component, createRef } from "react";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { DisabledTiles } from "./DisabledTiles";
import { listDisabledGroups } from "./disabledLists";

const pick = ({ menu }: RootState) => ({ products: menu.products });

/** The modifier groups that are switched off, each on the tile of its product. */
class DisabledModifiersModal extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly modal = createRef<TaveModal>();

  /**
   * Callers reach this through a ref; before the modal is mounted it does nothing.
   */
  open = () => this.modal.current?.open();

  override render() {
    return (
      <TaveModal ref={this.modal} label="Disabled Modifiers">
        {() => (
          <>
            <SheetHeader title="Disabled Modifiers" />
            <DisabledTiles tiles={listDisabledGroups(this.props.products)} nothing="No disabled modifiers" />
          </>
        )}
      </TaveModal>
    );
  }
}

export default setupReduxConnection(pick)(DisabledModifiersModal);
