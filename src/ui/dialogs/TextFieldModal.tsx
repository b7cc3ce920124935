import { Component, createRef } from "react";
import { GRAY, LIGHTER_BACKGROUND, LINE_WHITE } from "../colors";
import { TextField } from "../fields/TextField";
import { Row } from "../layout/Row";
import { Icon } from "../text/Icon";
import { Modal } from "./Modal";
import { UntilLock } from "./UntilLock";

interface Props {
  label?: string;
  placeholder?: string;
  /** A clock before the field. */
  icon?: boolean;
  id?: string;
}

/** Asks for a line of text. */
export class TextFieldModal extends Component<Props, { text: string }> {
  private readonly sheet = createRef<Modal>();
  private readonly field = createRef<TextField>();
  private resolve = (_text: string) => {};
  private reject = () => {};

  override state = { text: "" };

  /** Resolves with the text that is submitted, and fails when the sheet closes without. */
  open = (text = "") => {
    this.setState({ text });
    this.sheet.current?.open();
    setTimeout(() => this.field.current?.focus(), 100);
    return new Promise<string>((resolve, reject) => {
      this.resolve = resolve;
      this.reject = reject;
    });
  };

  private readonly submit = () => {
    this.resolve(this.state.text);
    this.sheet.current?.close();
  };

  override render() {
    const { label, placeholder = "Add to type", icon } = this.props;
    return (
      <Modal
        ref={this.sheet}
        height={130}
        backTimes
        hideBorder
        header={{ label, done: this.submit }}
        onClose={() => this.reject()}
      >
        <UntilLock end={() => this.sheet.current?.close()} />
        <Row
          items="center"
          mx={16}
          px={16}
          py={12}
          border={1}
          borderColor={LINE_WHITE}
          borderRadius={7}
          background={LIGHTER_BACKGROUND}
        >
          {icon && <Icon name="clock" solid size={16} color={GRAY} mr={12} />}
          <TextField
            ref={this.field}
            flex
            size={16}
            value={this.state.text}
            onChange={(text) => this.setState({ text })}
            placeholder={placeholder}
            label={label}
            returnKey="done"
            onSubmit={this.submit}
          />
        </Row>
      </Modal>
    );
  }
}
