import type { FormikProps } from "formik";
import { StyleSheet } from "react-native";
import { number, object } from "yup";
import { IngredientRequests, StockRequests } from "@/backoffice/SupplyRequests";
import type { Ingredient, VendorItem } from "@/records/stock";
import { hasId } from "@/store/changeList";
import { toChoices } from "@/ui/fields/choices";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { decimalToDollars, toDollars } from "@/values/money";
import { refused } from "../common/messages";
import { numberField } from "../common/numbers";
import { Pair } from "../common/parts";
import { shownStock } from "./figures";
import { IngredientDialog, NumberField } from "./IngredientDialog";
import { loadToOpen } from "./loadToOpen";
import { SelectFormGroup } from "./SelectFormGroup";
import { unitChoices, unitNameOf } from "./units";

interface Values {
  /** As typed, or a vendor item's case size. */
  inventory: string | number;
  cost: string;
  unit: number | null;
  vendor_item_default: number;
}

const NONE = -1;

/** Adds an amount to an ingredient's stock, in any of its units. */
export class QuickStockModal extends IngredientDialog<Values> {
  protected readonly buttonText = "Edit Stock";

  /** The supply list holds neither all conversions nor the vendor items. */
  open = async ({ ID }: Ingredient) => {
    const ingredient = await loadToOpen(IngredientRequests.fetchIngredient(ID), "Ingredient Not Loaded");
    if (ingredient) this.show(ingredient);
  };

  protected valuesOf({ VENDOR_ITEMS, UNIT }: Ingredient): Values {
    const usual = VENDOR_ITEMS?.find(({ IS_DEFAULT }) => IS_DEFAULT);
    return { ...fieldsOf(usual), unit: usual?.UNIT_ID ?? UNIT?.ID ?? null, vendor_item_default: usual?.ID ?? NONE };
  }

  protected schemaOf({ NAME }: Ingredient) {
    return object({
      inventory: numberField(`Please enter the amount of ${NAME} you would like to stock.`),
      unit: number().required("Please select a unit."),
    });
  }

  protected send({ ID }: Ingredient, { cost, inventory, unit }: Values) {
    return StockRequests.quickStock(ID, { COST: decimalToDollars(cost), QUANTITY: inventory, UNIT_ID: unit });
  }

  protected explain() {
    return refused("Stock Not Changed");
  }

  protected renderFields(ingredient: Ingredient, options: FormikProps<Values>) {
    const { UNIT, VENDOR_ITEMS = [], COST_PER_UNIT } = ingredient;
    const costOf = (unit: number) => {
      const cost = UNIT?.CONVERSIONS?.find((each) => each.UNIT.ID === unit)?.UNIT.DEFAULT_COST;
      return cost ? { cost: toDollars(cost) } : {};
    };
    return (
      <>
        <Pair>
          <NumberField options={options} name="inventory" label="Amount" placeholder="Stock Adjustment Amount" />
          <NumberField options={options} name="cost" kind="dollars" label="Cost" placeholder="Cost Per Unit" />
        </Pair>
        <Pair>
          <SelectFormGroup
            flex
            options={options}
            name="unit"
            label="Unit"
            data={unitChoices(ingredient)}
            onChangeSoft={costOf}
          />
          <SelectFormGroup
            flex
            options={options}
            name="vendor_item_default"
            label="Default Vendor Item"
            data={[{ label: "None", value: NONE }, ...toChoices(VENDOR_ITEMS)]}
            onChangeSoft={(id) => fieldsOf(VENDOR_ITEMS.find(hasId(id)))}
          />
        </Pair>
        <TaveText style={styles.stock}>
          {`Current Stock: ${shownStock(ingredient) ?? 0} ${unitNameOf(ingredient)} | Default Cost Per Unit: $${toDollars(COST_PER_UNIT)}`}
        </TaveText>
      </>
    );
  }
}

const fieldsOf = (item: VendorItem | undefined) => ({
  inventory: item?.CASE_SIZE ?? "",
  cost: toDollars(item?.PRICE_PER_CASE),
  unit: item?.UNIT_ID ?? null,
});

const styles = StyleSheet.create({
  stock: { marginTop: SPACE.XXL, fontSize: 18, fontWeight: "400", textAlign: "center" },
});
