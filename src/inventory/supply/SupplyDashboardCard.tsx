import { useRef } from "react";
import type { Ingredient } from "@/records/stock";
import { Dashboard, Pair, WorkButton } from "../common/parts";
import { InventoryCountModal } from "./InventoryCountModal";
import { PurchaseOrdersModal } from "./PurchaseOrdersModal";

export function SupplyDashboardCard({ ingredients }: { ingredients: Ingredient[] }) {
  const count = useRef<InventoryCountModal>(null);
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
      <InventoryCountModal ref={count} ingredients={ingredients} />
      <PurchaseOrdersModal ref={orders} />
    </>
  );
}
