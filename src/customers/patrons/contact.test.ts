import { readContact } from "./contact";

test.each([
  ["4155550161", { PHONE: "14155550161" }],
  ["415-555-0161", { PHONE: "14155550161" }],
  ["+1 (415) 555-0161", { PHONE: "14155550161" }],
  [" june@example.com ", { EMAIL: "june@example.com" }],
  ["415555", null],
  ["0005550161", null],
  ["June 4155550161", null],
  ["", null],
])("%j is %j", (text, contact) => expect(readContact(text)).toEqual(contact));
