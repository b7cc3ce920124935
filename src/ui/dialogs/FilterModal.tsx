/*
 * Lets the user pick from a list in a bottom sheet and hands the picks back through a promise.
 * `open` seeds the choice, clears the search and keeps the promise's resolver; taps on rows
 * rewrite `values`, and closing the sheet resolves with them. In single select a choice resolves
 * at once, and the later close changes nothing, since a promise settles once. The search narrows
 * only what is listed, so a chosen row that it hides stays chosen.
 */
import { Component, createRef, type ReactNode } from "react";
import { ACCENT_COLOR, BLACK, GRAY, LINE_WHITE } from "../colors";
import { SearchBox } from "../fields/SearchBox";
import { Container } from "../layout/Container";
import { Row } from "../layout/Row";
import { List } from "../lists/List";
import { searchItems } from "../lists/searchItems";
import { Icon } from "../text/Icon";
import { WrenText } from "../text/WrenText";
import { Modal } from "./Modal";
import { SheetColumn } from "./SheetColumn";

export interface FilterItem<Raw = unknown> {
  /**
   * Compared with `===` to tell what is chosen and turned into a string for the list's key, so it
   * must be unique in both forms: 1 and "1" would be two choices under one key.
   */
  id: unknown;
  label: string;
  icon?: ReactNode;
  description?: string;
  /** The record that it stands for: the answer holds the record in its place. */
  raw?: Raw;
}

export interface FilterModalProps {
  data?: FilterItem[];
  label?: string;
  placeholder?: string;
  isSearchable?: boolean;
  /**
   * Adds the tick to the header, and only while the list shows at least one item.
   */
  isSelectAll?: boolean;
  /** Answers with the first item chosen. */
  isSingleSelect?: boolean;
}

interface State {
  /** In the order chosen. */
  values: FilterItem[];
  search: string;
}

/** Asks for one or many items of a list. */
export class FilterModal extends Component<FilterModalProps, State> {
  private readonly sheet = createRef<Modal>();
  private resolve: (chosen: unknown[]) => void = () => {};

  override state: State = { values: [], search: "" };

  /** Resolves with what is chosen when the sheet closes. */
  open(values: FilterItem[] = []): Promise<unknown[]> {
    this.setState({ values, search: "" });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  close() {
    this.sheet.current?.close();
  }

  private readonly answer = () => {
    // An item whose `raw` is null or missing stands for itself.
    this.resolve(this.state.values.map((item) => item.raw ?? item));
  };

  /**
   * Taking the item out by id also tells whether it was in: with ids 1 and 2 chosen, a tap on 2
   * leaves one, fewer than two, so 2 is dropped; a tap on 3 leaves two, so 3 is added last, or
   * alone in single select.
   */
  private toggle(item: FilterItem) {
    const { isSingleSelect } = this.props;
    const { values } = this.state;
    const others = values.filter(({ id }) => id !== item.id);
    const isChosen = others.length < values.length;
    const next = isChosen ? others : [...(isSingleSelect ? [] : values), item];
    // `answer` reads the state, which is sure to hold the new choice only in this callback.
    // Unchoosing the single item leaves nothing, and gives no answer yet.
    this.setState({ values: next }, () => {
      if (isSingleSelect && next.length > 0) this.answer();
    });
  }

  private get listed(): FilterItem[] {
    const { data = [] } = this.props;
    const { search } = this.state;
    return search ? searchItems(data, search) : data;
  }

  private renderSelectAll(listed: FilterItem[]) {
    const areAllChosen = this.state.values.length === listed.length;
    return (
      <Icon
        name="check-circle"
        size={20}
        p={12}
        solid={areAllChosen}
        color={areAllChosen ? ACCENT_COLOR : BLACK}
        label="Select all"
        onTouch={() => this.setState({ values: areAllChosen ? [] : listed })}
      />
    );
  }

  private renderItem(item: FilterItem) {
    // By id, since the items given to `open` may be other objects than those in `data`.
    const isChosen = this.state.values.some(({ id }) => id === item.id);
    return (
      <Row
        role={this.props.isSingleSelect ? "radio" : "checkbox"}
        aria-checked={isChosen}
        py={14}
        items="center"
        borderBottom={0.5}
        borderColor={LINE_WHITE}
        onTouch={() => this.toggle(item)}
      >
        {item.icon ? <Container mr={14}>{item.icon}</Container> : null}
        <Container flex>
          <WrenText size={16} height={22} medium>
            {item.label}
          </WrenText>
          {item.description ? (
            <WrenText size={14} height={20} color={GRAY}>
              {item.description}
            </WrenText>
          ) : null}
        </Container>
        {isChosen ? <Icon name="check-circle" size={20} color={ACCENT_COLOR} solid /> : null}
      </Row>
    );
  }

  override render() {
    const { label = "", placeholder = "Search", isSearchable, isSelectAll } = this.props;
    // `values` goes to the list as `extraData`: without a search a tap leaves `data` the same
    // array, which alone wouldn't tell the list to redraw its rows.
    const { search, values } = this.state;
    const listed = this.listed;
    return (
      <Modal
        ref={this.sheet}
        backArrow
        header={{ label, right: isSelectAll && listed.length > 0 ? this.renderSelectAll(listed) : undefined }}
        onClose={this.answer}
      >
        <SheetColumn flex>
          {isSearchable ? (
            <SearchBox
              mt={10}
              mb={4}
              value={search}
              placeholder={placeholder}
              onChange={(text) => this.setState({ search: text })}
            />
          ) : null}
          <List
            data={listed}
            question={search}
            extraData={values}
            keyExtractor={(item) => String(item.id)}
            renderItem={({ item }) => this.renderItem(item)}
            keyboardShouldPersistTaps="handled"
            ListEmptyComponent={
              <WrenText py={32} size={16} height={22} color={GRAY} text="center">
                {search ? "No Results" : "There is nothing to choose from."}
              </WrenText>
            }
          />
        </SheetColumn>
      </Modal>
    );
  }
}
