import { defaultProductImages } from "@/backoffice/constants";

/** A product's picture and the name of its small copy, as the back office takes them. Without a picture, neither. */
export const logoFields = (logo: string | null | undefined) =>
  logo ? { LOGO: logo, LOGO_LOW: defaultProductImages.includes(logo) ? logo : `LOW_${logo}` } : {};
