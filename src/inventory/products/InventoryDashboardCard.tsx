/*
 * Offers the stock tasks that concern no single product: the bulk edit, the log and the pending
 * expirations. Its buttons open dialogs that are mounted beside them from the start, since a ref
 * to an unmounted dialog would be null and the press would do nothing.
 */
import { Component, type ComponentRef, createRef } from "react";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Dashboard, Pair } from "../common/parts";
import BulkModal from "./BulkModal";
import { ExpirationModal } from "./ExpirationModal";
import LogModal from "./LogModal";

const pick = ({ inventory }: RootState) => ({ expires: inventory.expires });

class InventoryDashboardCard extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly bulk = createRef<ComponentRef<typeof BulkModal>>();
  /**
   * Gets no product here, unlike the log on a product's card.
   */
  private readonly log = createRef<ComponentRef<typeof LogModal>>();
  private readonly expirations = createRef<ExpirationModal>();

  override render() {
    // The button's number and the dialog's rows come from this same list, so both follow the store
    // while the dialog is open.
    const { expires } = this.props;
    return (
      <>
        <Dashboard title="Inventory Management" text="Manage product stock across all order platforms.">
          <Pair>
            <TaveButton flex onPress={() => this.bulk.current?.open()}>
              Bulk Edit
            </TaveButton>
            <TaveButton flex onPress={() => this.log.current?.open()}>
              View Log
            </TaveButton>
          </Pair>
          <TaveButton alt onPress={() => this.expirations.current?.open()}>
            {`Pending Expirations (${expires.length})`}
          </TaveButton>
        </Dashboard>
        <BulkModal ref={this.bulk} />
        <LogModal ref={this.log} />
        <ExpirationModal ref={this.expirations} expires={expires} />
      </>
    );
  }
}

export default setupReduxConnection(pick)(InventoryDashboardCard);
