import type { LocalPicture } from "@/platform/contracts";
import type { Customization, ModifierPreset, NewProduct, Product } from "@/records/menu";
import { request, uploadImage } from "./request";

export const getProduct = (id: number) => request<Product>(`product/${id}`);
/** Answers with the new product's `ID`. Sent twice, it makes two. */
export const postProduct = (product: NewProduct) => request<number>("products", "POST", product);
export const patchProduct = (id: number, fields: Partial<Product>) => request(`products/${id}`, "PATCH", fields);
/** A group that several products share changes for all of them. */
export const patchCustomization = (group: Customization) =>
  request(`customization/${group.ID}`, "PATCH", { PAYLOAD: group });

export const fetchModifierPresets = () => request<ModifierPreset[] | null>("modifiers/presets");
export const linkPreset = (product: number, preset: number) =>
  request(`v2/preset/${preset}/product/${product}`, "POST", {});
export const linkTaxRate = (PRODUCT_ID: number, TAX_ID: number) =>
  request("tax/product", "POST", { PRODUCT_ID, TAX_ID });

/** Answers with the name under which it is stored. */
export const uploadProductImage = (picture: LocalPicture) =>
  new Promise<string>((resolve, reject) =>
    uploadImage<string>("shop/image", picture, (failure, name) => (name ? resolve(name) : reject(failure))),
  );
