import type { FormikProps } from "formik";
import { StyleSheet, View } from "react-native";
import { number, object } from "yup";
import { StockRequests } from "@/backoffice/SupplyRequests";
import type { Ingredient } from "@/records/stock";
import { hasId } from "@/store/changeList";
import type { Message } from "@/ui/dialogs/Submission";
import { SPACE } from "@/ui/sizes";
import { Table } from "@/ui/table/Table";
import { TaveText } from "@/ui/text/TaveText";
import { readNumber } from "@/values/readNumber";
import { NO_COUNT, positiveField } from "../common/numbers";
import { Pair } from "../common/parts";
import { withoutNoise } from "./figures";
import { IngredientDialog, NumberField } from "./IngredientDialog";
import { SelectFormGroup } from "./SelectFormGroup";
import { unitChoices } from "./units";

interface Values {
  quantity: string;
  unit: number | null;
}

/** Makes an ingredient of those in its sub-recipe. */
export class CreateProductionEventModal extends IngredientDialog<Values, { ingredients: Ingredient[] }> {
  protected readonly buttonText = "Create Production Event";

  open = (ingredient: Ingredient) => this.show(ingredient);

  protected valuesOf({ UNIT }: Ingredient): Values {
    return { quantity: "", unit: UNIT?.ID ?? null };
  }

  protected schemaOf() {
    return object({
      quantity: positiveField("Please specify the quantity of this ingredient you would like to stock").test(
        "whole",
        NO_COUNT,
        (text) => Number.isInteger(readNumber(text ?? "") ?? 0),
      ),
      unit: number().required("Please select the unit you are using."),
    });
  }

  protected send({ ID }: Ingredient, { quantity, unit }: Values) {
    return StockRequests.executeRecipe(ID, { QUANTITY: Number(quantity), UNIT_ID: unit });
  }

  protected explain(refusal: unknown, { NAME }: Ingredient): Message {
    const short = (refusal as { error?: { extra?: { NAME?: string } } }).error?.extra;
    if (!short) return ["Unknown error occurred.", `Error stocking ${NAME}. Please try again.`];
    return ["Production event failed.", `${short.NAME ?? "An ingredient"} in this sub-recipe is out of stock.`];
  }

  protected renderFields(ingredient: Ingredient, options: FormikProps<Values>) {
    const amount = readNumber(options.values.quantity) ?? 0;
    const rows = (ingredient.CHILDREN ?? []).map(({ ID, NAME, QUANTITY, CURRENT_STOCK }) => ({
      name: NAME,
      used: String(withoutNoise(QUANTITY * amount)),
      stock: String(withoutNoise(Number(this.props.ingredients.find(hasId(ID))?.CURRENT_STOCK ?? CURRENT_STOCK))),
    }));
    return (
      <>
        <Pair>
          <NumberField
            options={options}
            name="quantity"
            kind="whole"
            label="Amount"
            placeholder="Quantity to Produce"
          />
          <SelectFormGroup flex options={options} name="unit" label="Unit" data={unitChoices(ingredient)} />
        </Pair>
        <View style={styles.recipe}>
          {rows.length > 0 ? (
            <Table columns={COLUMNS} data={rows} />
          ) : (
            <TaveText style={styles.none}>No Sub-Recipe</TaveText>
          )}
        </View>
      </>
    );
  }
}

const COLUMNS = [
  { id: "name", label: "Ingredient Name", width: 300 },
  { id: "used", label: "Quantity Used", width: 300 },
  { id: "stock", label: "Quantity in Stock", width: 300 },
];

const styles = StyleSheet.create({
  recipe: { marginTop: SPACE.XXL },
  none: { fontWeight: "400", textAlign: "center" },
});
