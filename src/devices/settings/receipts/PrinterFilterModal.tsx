/*
 * Edits the print filters of a link in a form of its own: four platform flags and four lists of
 * IDs. Nothing is sent from here. Submitting hands the whole set to the parent through updateState
 * and closes, and the parent's form carries it from there. The lists draw their choices from the
 * store, while what is chosen lives in this form.
 */
import type { FormikProps } from "formik";
import { useMemo } from "react";
import { useSelector } from "react-redux";
import { filtersOf, NO_FILTERS, type PrintFilters } from "@/records/printers";
import type { RootState } from "@/store/reducer";
import { toChoices } from "@/ui/fields/choices";
import { ProductSetting } from "@/ui/settings/ProductSetting";
import { FormDialog } from "../FormDialog";
import { withoutReaders } from "../fields";
import { TaveDropdown } from "./TaveDropdown";

/**
 * The first entry of each row is the key that is read and written in PLATFORMS.
 */
const platforms = [
  ["KIOSK_ENABLED", "Kiosk Enabled", "Will kiosk be enabled"],
  ["POS_ENABLED", "Point of Sale Enabled", "Will point of sale be enabled"],
  ["WEB_ENABLED", "Web Enabled", "Will web  be enabled"],
  ["MOBILE_ENABLED", "Mobile Enabled", "Will mobile be enabled"],
] as const;

/** Edits a link's filters for its dialog. They reach the back office with the link. */
export class PrinterFilterModal extends FormDialog<
  { updateState: (toggle: PrintFilters) => void },
  PrintFilters,
  PrintFilters
> {
  protected readonly title = "Filter Options";

  /**
   * A missing toggle becomes NO_FILTERS first, so filtersOf is never handed null here.
   */
  protected startValues(toggle: PrintFilters | null) {
    return filtersOf({ TOGGLE: toggle ?? NO_FILTERS });
  }

  protected submit(toggle: PrintFilters) {
    this.props.updateState(toggle);
    this.close();
  }

  /**
   * A press writes a new PLATFORMS object with one flag flipped between 1 and 0. The spread
   * carries the other flags along; without it they would be lost.
   */
  protected renderFields(form: FormikProps<PrintFilters>) {
    const { PLATFORMS } = form.values;
    return (
      <>
        {platforms.map(([flag, label, description]) => (
          <ProductSetting
            key={flag}
            label={label}
            description={description}
            value={PLATFORMS[flag]}
            onPress={() => form.setFieldValue("PLATFORMS", { ...PLATFORMS, [flag]: PLATFORMS[flag] ? 0 : 1 })}
          />
        ))}
        <Lists form={form} />
      </>
    );
  }
}

/**
 * A component rather than a method of the dialog, because hooks can't be used in a class.
 */
function Lists({ form }: { form: FormikProps<PrintFilters> }) {
  const { orderTypes, categories, products } = useSelector(({ menu }: RootState) => menu);
  const devices = useSelector(({ shop }: RootState) => shop.devices);
  // Each row gives the list's key in the form, the ID key inside its entries, the texts and the
  // choices. Choices are rebuilt only when one of the four store lists changes, not on every
  // change of the form.
  const lists = useMemo(
    () =>
      [
        [
          "TICKET_TYPES",
          "TICKET_TYPE_ID",
          "Ticket Type",
          "Add ticket types if you want to filter by ticket types",
          toChoices(orderTypes),
        ],
        [
          "DEVICES",
          "DEVICE_ID",
          "Devices",
          "Add devices if you want to filter by device",
          toChoices(withoutReaders(devices)),
        ],
        [
          "CATEGORIES",
          "CATEGORY_ID",
          "Categories",
          "Add categories if you want to filter by category",
          toChoices(categories),
        ],
        ["PRODUCTS", "PRODUCT_ID", "Products", "Add products if you want to filter by product", toChoices(products)],
      ] as const,
    [orderTypes, devices, categories, products],
  );
  // The form holds objects and the dropdown plain IDs, so they are converted both ways: DEVICES of
  // [{ DEVICE_ID: 4 }, { DEVICE_ID: 7 }] is shown as [4, 7], and [4] comes back as [{ DEVICE_ID: 4
  // }]. Entries are rebuilt on each change and keep nothing but that ID.
  return lists.map(([list, key, label, description, data]) => (
    <TaveDropdown
      key={list}
      {...{ label, description, data }}
      value={form.values[list].map((entry) => (entry as Record<string, number>)[key]!)}
      onChange={(ids) =>
        form.setFieldValue(
          list,
          ids.map((id) => ({ [key]: id })),
        )
      }
    />
  ));
}
