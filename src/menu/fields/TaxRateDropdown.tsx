/*
 * Feeds the tax rates in the store to a multiple-choice field, so the list follows the store while
 * the picks go into the form.
 */
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { toChoices } from "@/ui/fields/choices";
import type { Bound } from "./bound";
import { MultiSelectModalPicker } from "./MultiSelectModalPicker";

/** Chooses among the location's tax rates. */
export function TaxRateDropdown(props: Bound) {
  const taxRates = useSelector(({ shop }: RootState) => shop.taxRates);
  return <MultiSelectModalPicker {...props} label="Tax Rates" data={toChoices(taxRates)} />;
}
