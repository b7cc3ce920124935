import { type ComponentRef, useRef } from "react";
import { Dashboard, Pair, WorkButton } from "../common/parts";
import InventoryCountModal from "./InventoryCountModal";
import { PurchaseOrdersModal } from "./PurchaseOrdersModal";

export function SupplyDashboardCard() {
  const count = useRef<ComponentRef<typeof InventoryCountModal>>(null);
  const orders = useRef<PurchaseOrdersModal>(null);
  return (
    <>
      <Dashboard title="Supply Chain Management" text="Manage ingredient stock across all order platforms.">
        <Pair>
          <WorkButton flex onPress={() => count.current?.open()}>
            Inventory Count
          </WorkButton>
          <WorkButton flex onPress={() => orders.current?.open()}>
            Purchase Orders
          </WorkButton>
        </Pair>
      </Dashboard>
      <InventoryCountModal ref={count} />
      <PurchaseOrdersModal ref={orders} />
    </>
  );
}
