/*
 * Renders one label line per case and checks its text and style, also for barcode contents that
 * can't be encoded.
 */
import { render, screen } from "@testing-library/react-native";
import type { LabelTemplate } from "@/records/printers";
import { Label } from "./Label";

test.each([
  [{ TYPE: "BARCODE", CONTENT: "" }, "Invalid  Barcode", {}],
  [{ TYPE: "BARCODE", CONTENT: "CRÈME" }, "Invalid  Barcode", {}],
  [{ TYPE: "EMPLOYEE" }, "Sample Employee", {}],
  [{ TYPE: "NOTE", CONTENT: "Cold", FONT_STYLE: "su" }, "Cold", { textDecorationLine: "underline", paddingLeft: 12 }],
])("the line %j reads %s", (line, text, style) => {
  // Each case overrides these defaults; the padding reads top, right, bottom, left, so 12 is the
  // left one.
  const label = { LINES: [{ FONT_SIZE: 16, FONT_STYLE: "", PADDING: "4 0 8 12", ...line }] } as LabelTemplate;
  render(<Label label={label} shop={{ location: null, employee: null }} />);
  expect(screen.getByText(text)).toHaveStyle(style);
});
