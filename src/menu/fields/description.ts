import { string } from "yup";

export const LONGEST_DESCRIPTION = 1024;

/** Of a product's description, wherever it is typed. */
export const descriptionRule = string()
  .nullable()
  .max(LONGEST_DESCRIPTION, "Product description must be under 1024 characters");
