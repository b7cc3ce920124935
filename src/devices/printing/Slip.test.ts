/*
 * Prints text through a Slip and reads the commands back as a printer would, so that the tests see
 * paper and not bytes.
 */
import { read, strips } from "../../../tests/paper";
import { Slip } from "./Slip";

test("prints names and notes of any kind, and never takes them for a command", () => {
  const names: [written: string, printed: string][] = [
    ["Zoë Łukasz-Nuñez", "Zoë Lukasz-Nuñez"],
    ["Đặng Nguyễn Gökçe", "Dang Nguyen Gökçe"],
    ["Jose\u0301 “Pepe” – 5 €", "José “Pepe” – 5 €"],
    ["no 🥜, Ada ❤️", "no ?, Ada ?"],
    ["林", "?"],
    ["Eve\x1bp\0\x19\xfa\x1dVB\0\x07\x9b", "Eve p ú VB "], // would open the drawer and cut
    ["Ada\r\n3x Chocolate Cake", "Ada 3x Chocolate Cake"], // would be cooked
  ];
  for (const [written, printed] of names) {
    // Exactly one strip may come out: a cut smuggled in by a name would make another.
    expect(strips(new Slip().print(written).cut())).toMatchObject([{ TEXT: printed, DRAWER: 0, CUT: true }]);
  }
});

test("wraps what is too long, and never an amount", () => {
  const long = "A slow roasted sandwich with a name that nobody can order in one breath";
  const slip = new Slip()
    .row(`12   ${long}`, "$1234567.89", { indent: 5 })
    .row("Total", "-$5.00")
    .print("2x Buttermilk Pancakes with syrup", { wide: true })
    .print(` - ${"x".repeat(30)} or not`, { wide: true, indent: 3 });
  // The first label gets 48 - 11 - 2 = 35 characters, and its first piece fills them exactly. Wide
  // lines hold 24. In the last one the only blank within reach is at 2, inside the indent of 3, so
  // the word itself is broken after 21 letters.
  expect(read(slip)[0]?.split("\n")).toEqual([
    "12   A slow roasted sandwich with a  $1234567.89",
    "     name that nobody can order in",
    "     one breath",
    "Total                                     -$5.00",
    "2x Buttermilk Pancakes",
    "with syrup",
    ` - ${"x".repeat(21)}`,
    `   ${"x".repeat(9)} or not`,
  ]);
});
