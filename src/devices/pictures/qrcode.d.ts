/** The package's encoder alone, without what draws its codes. */
declare module "qrcode/lib/core/qrcode" {
  export { create } from "qrcode";
}
