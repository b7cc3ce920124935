import { Component, createRef } from "react";
import type { PurchaseOrder } from "@/records/stock";
import { hasId, remove } from "@/store/changeList";
import { FullModal } from "@/ui/dialogs/FullModal";
import { ignore } from "@/values/ignore";
import { Cells, type Column, formatRowTime, RowButton, RowList } from "../common/RowList";
import { loadToOpen } from "./loadToOpen";
import { fetchSentOrders, orderNumberOf } from "./purchaseOrders";
import { ReceiveItemsModal } from "./ReceiveItemsModal";

/** The deliveries that are expected. */
export class PurchaseOrdersModal extends Component<object, { sentOrders: PurchaseOrder[] }> {
  private readonly modal = createRef<FullModal>();
  private readonly receipt = createRef<ReceiveItemsModal>();

  override state = { sentOrders: [] as PurchaseOrder[] };

  open = async () => {
    const sentOrders = await loadToOpen(fetchSentOrders(), "Purchase Orders Not Loaded");
    if (!sentOrders) return;
    this.setState({ sentOrders });
    this.modal.current?.open();
  };

  /** Opens nothing: the user may have left the list. A received order goes at once, also should the reload fail. */
  private readonly syncState = (received?: PurchaseOrder) => {
    if (received) this.setState(({ sentOrders }) => ({ sentOrders: remove(sentOrders, hasId(received.ID)) }));
    fetchSentOrders().then((sentOrders) => this.setState({ sentOrders }), ignore);
  };

  override render() {
    return (
      <>
        <FullModal ref={this.modal} title="Purchase Orders" coloredHeader hideButton>
          {() => (
            <RowList
              columns={COLUMNS}
              rows={this.state.sentOrders}
              renderRow={this.renderRow}
              empty="No orders to receive"
            />
          )}
        </FullModal>
        <ReceiveItemsModal ref={this.receipt} syncState={this.syncState} />
      </>
    );
  }

  private readonly renderRow = (order: PurchaseOrder) => (
    <Cells columns={COLUMNS}>
      {orderNumberOf(order) ?? "-"}
      {order.VENDOR_NAME ?? ""}
      {formatRowTime(order.DELIVERY_DATE)}
      <RowButton onPress={() => this.receipt.current?.open(order)}>Receive Items</RowButton>
    </Cells>
  );
}

const COLUMNS: Column[] = [
  ["Order Number", 1.5],
  ["Vendor Name", 3],
  ["Delivery Date", 2],
  ["", 1.7],
];
