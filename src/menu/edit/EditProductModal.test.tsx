/*
 * Runs the product editor against a real store, with the back office's product calls mocked. Each
 * test opens a product through the `editor` ref, works the form as a user would, and then looks at
 * what reached `patchProduct` and `patchCustomization`. Time is faked, so `press` has to move the
 * clock on before the results of a press can be checked.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { Provider } from "react-redux";
import { getProduct, patchCustomization, patchProduct, uploadProductImage } from "@/backoffice/products";
import { choosePicture } from "@/platform/photos";
import { exampleProducts } from "@/records/examples/products";
import type { Product } from "@/records/menu";
import { setupStore } from "@/store/setupStore";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import EditProductModal from "./EditProductModal";

jest.mock("@/backoffice/products");

const { latte, espresso } = exampleProducts;
const editor = createRef<ComponentRef<typeof EditProductModal>>();

/**
 * Advances the fake clock by three seconds and lets promises settle on the way, so work that a
 * press has started gets done.
 */
const wait = () => act(() => jest.advanceTimersByTimeAsync(3000));
const open = (product: Product) => act(() => editor.current?.open(product));
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const press = async (name: string) => {
  fireEvent.press(screen.getByRole("button", { name }));
  await wait();
};

/** The back office takes them only together. */
const fieldsOf = ({
  NAME,
  PRICE,
  CATEGORY_ID,
  DESCRIPTION = null,
  LOGO = null,
  LOGO_LOW = null,
  ...product
}: Product) => {
  const { ONE_CLICK, ENABLED, KIOSK_ENABLED, THIRD_PARTY_ENABLED } = product;
  const switches = { ONE_CLICK, ENABLED, KIOSK_ENABLED, THIRD_PARTY_ENABLED };
  return { NAME, PRICE, CATEGORY_ID, DESCRIPTION, LOGO, LOGO_LOW, ...switches };
};
/**
 * The arguments of the latest call, as a pair of product ID and fields, or undefined if nothing
 * was sent.
 */
const sent = () => jest.mocked(patchProduct).mock.lastCall;

beforeEach(() => {
  jest.useFakeTimers();
  // Empties the recorded calls, so that `lastCall` can't come from an earlier test.
  jest.clearAllMocks();
  jest.mocked(getProduct).mockImplementation(async (id) => (id === latte.ID ? latte : espresso));
  render(
    <Provider store={setupStore()}>
      <SheetLayer>
        <EditProductModal ref={editor} />
      </SheetLayer>
    </Provider>,
  );
});

test("an upload changes only the picture, and only of the opening that started it", async () => {
  // Does nothing until an upload starts; the mock then puts that upload's `resolve` here, and the
  // test decides when it ends.
  let finish = (_name: string) => {};
  jest.mocked(choosePicture).mockResolvedValue({ path: "photo" });
  jest.mocked(uploadProductImage).mockImplementation(() => new Promise((resolve) => (finish = resolve)));
  open(latte);
  await press("Tap to change image +");
  // Latte's upload is still running when espresso opens. Had "latte.jpg" landed in this form, it
  // would be sent as espresso's picture.
  open({ ...espresso, LOGO: null });
  finish("latte.jpg");
  type("Product Name", "Ristretto");
  await press("Save Product");
  expect(sent()).toEqual([espresso.ID, { ...fieldsOf(espresso), NAME: "Ristretto" }]);

  open(latte);
  await press("Tap to change image +");
  type("Product Name", "Caffè Latte");
  finish("new.jpg");
  await wait();
  await press("Save Product");
  const saved = { ...fieldsOf(latte), NAME: "Caffè Latte", LOGO: "new.jpg", LOGO_LOW: "LOW_new.jpg" };
  expect(sent()).toEqual([latte.ID, saved]);
  expect(patchCustomization).not.toHaveBeenCalled();
});

test("changes come back after the app has ended behind the photo picker, beside what others changed meanwhile", async () => {
  const milk = latte.CUSTOMIZATIONS.find(({ NAME }) => NAME === "Milk")!;
  // The picker never answers, which stands for the app ending behind it.
  jest.mocked(choosePicture).mockImplementationOnce(() => new Promise(() => {}));
  open(latte);
  type("Product Name", "Caffè Latte");
  fireEvent.press(screen.getByRole("switch", { name: "Milk" }));
  await press("Tap to change image +");

  // The description differs from latte's but was not typed, so it must not count as an entry of
  // the user.
  open({ ...latte, DESCRIPTION: "With foam." });
  await wait();
  await press("Continue");
  await press("Save Product");
  expect(sent()).toEqual([latte.ID, { ...fieldsOf(latte), NAME: "Caffè Latte" }]);
  expect(patchCustomization).toHaveBeenCalledWith({ ...milk, ENABLED: 0, MODIFIED: 1 });

  // Held entries come back once: this further opening shows the product's own name.
  open(latte);
  expect(screen.getByLabelText("Product Name").props.value).toBe(latte.NAME);
});

test("each switch is saved as what it says", async () => {
  open(espresso);
  for (const row of screen.getAllByRole("switch", { name: /ordering$|^One tap|^Point of Sale/ })) fireEvent.press(row);
  await press("Save Product");
  const switches = { ENABLED: 0, KIOSK_ENABLED: 0, ONE_CLICK: 0, THIRD_PARTY_ENABLED: 0, POS_ENABLED: 0 };
  expect(sent()).toEqual([espresso.ID, { ...fieldsOf(espresso), ...switches }]);
});

test("what comes too late to be saved can't be changed", async () => {
  // The save never ends, so the form stays busy and the second press on the kiosk switch must
  // leave it off.
  jest.mocked(patchProduct).mockImplementationOnce(() => new Promise(() => {}));
  open(espresso);
  type("Product Name", "Ristretto");
  const kiosk = () => screen.getByRole("switch", { name: "Kiosk ordering" });
  fireEvent.press(kiosk());
  expect(kiosk()).not.toBeChecked();
  await press("Save Product");
  fireEvent.press(kiosk());
  expect(kiosk()).not.toBeChecked();
});

test("a group is saved with what another device has changed in it meanwhile", async () => {
  const milk = latte.CUSTOMIZATIONS.find(({ NAME }) => NAME === "Milk")!;
  const [whole, skim, ...others] = milk.OPTIONS;
  open(latte);
  fireEvent.press(screen.getByRole("switch", { name: "Milk" }));
  fireEvent.press(screen.getByText(skim!.NAME));
  type("Modifier Price", "0.30");
  await press("Save");
  // Meanwhile another device has made the first option cost 20 cents and switched the second off.
  const [dearer, soldOut] = [
    { ...whole!, PRICE: 20 },
    { ...skim!, ENABLED: 0 as const },
  ];
  const CUSTOMIZATIONS = [{ ...milk, OPTIONS: [dearer, soldOut, ...others] }];
  // Both sides survive: the second option stays off and also gets the typed 0.30 as 30.
  const saved = {
    ...milk,
    ENABLED: 0 as const,
    MODIFIED: 1 as const,
    OPTIONS: [dearer, { ...soldOut, PRICE: 30 }, ...others],
  };
  // The answers are used up in this order: first the group as the other device left it, then as it
  // is after saving.
  jest.mocked(getProduct).mockResolvedValueOnce({ ...latte, CUSTOMIZATIONS });
  jest.mocked(getProduct).mockResolvedValueOnce({ ...latte, CUSTOMIZATIONS: [saved] });
  await press("Save Product");
  expect(jest.mocked(patchCustomization).mock.calls).toEqual([[saved]]);
});

// An expected undefined means that the form refused the text and `patchProduct` was not called at
// all.
test.each([
  ["1,234.56", 123456],
  ["$3", 300],
  [".5", 50],
  ["2,50", undefined],
  ["-1", undefined],
  ["$", undefined],
  ["4006381333931", undefined], // a barcode
])("the price %s is saved as %s", async (typed, cents) => {
  open(espresso);
  type("Price", typed);
  await press("Save Product");
  expect(jest.mocked(patchProduct).mock.lastCall?.[1].PRICE).toBe(cents);
});

test("a product with sizes says where its price is, and takes no other", async () => {
  open(latte);
  expect(screen.queryByLabelText("Price")).toBeNull();
  screen.getByText(/^Price: each size has its own/);
  await press("Save Product");
  // Passes whether nothing was sent or the fields sent have no price.
  expect(jest.mocked(patchProduct).mock.lastCall?.[1] ?? {}).not.toHaveProperty("PRICE");
});
