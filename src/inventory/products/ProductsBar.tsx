import { type ComponentRef, memo, useRef } from "react";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { ActionBar } from "@/ui/lists/ActionBar";
import ProductsModal from "./ProductsModal";

/** A screen's search bar, with the way to the switches that say which products are counted. */
export const ProductsBar = memo(({ sliceName }: { sliceName: "inventoryLog" | "label" }) => {
  const modal = useRef<ComponentRef<typeof ProductsModal>>(null);
  return (
    <>
      <ActionBar
        textSearch
        sliceName={sliceName}
        placeholder="Search for a product or category"
        renderRightAccessory={() => (
          <SquareButton white icon="cogs" label="Product Settings" onPress={() => modal.current?.open()} />
        )}
      />
      <ProductsModal ref={modal} />
    </>
  );
});
