/** The package's encoder alone, without what draws its codes. */
declare module "jsbarcode/bin/barcodes/CODE128/CODE128_AUTO" {
  export default class Code128 {
    constructor(text: string, options: object);
    valid(): boolean;
    /** A "1" for each module of a bar, a "0" for each of a gap. */
    encode(): { data: string };
  }
}
