/*
 * Draws a search icon and a text field in one rounded row. The caller keeps the text: it passes
 * `value` and hears of edits through `onChange`.
 */
import { DARK_PILL, GRAY } from "../colors";
import type { ContainerProps } from "../layout/Container";
import { Row } from "../layout/Row";
import { TOUCH } from "../sizes";
import { Icon } from "../text/Icon";
import { TextField } from "./TextField";

interface Props extends ContainerProps {
  value: string;
  onChange: (text: string) => void;
  placeholder?: string;
  /** Only shows what the list is narrowed to. */
  readOnly?: boolean;
}

/**
 * The remaining props follow the row's own, so a caller can override its height, padding or
 * background.
 */
export const SearchBox = ({ value, onChange, placeholder, readOnly, ...layout }: Props) => (
  <Row items="center" height={TOUCH} px={12} background={DARK_PILL} borderRadius={7} {...layout}>
    <Icon name="search" size={15} color={GRAY} />
    <TextField flex ml={10} size={15} value={value} onChange={onChange} placeholder={placeholder} readOnly={readOnly} />
  </Row>
);
