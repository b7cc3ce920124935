import { Component, type ReactNode } from "react";
import { type Tab as Entry, TabStrip } from "./TabStrip";

interface Props<Value extends string | number> {
  /** At least one. */
  tabs: Entry<Value>[];
  flush?: boolean;
  children?: (tab: Value) => ReactNode;
}

interface State<Value> {
  tab: Value;
  /** The tabs that were entered, by a tap or by `moveNext()`. */
  visited: ReadonlySet<Value>;
}

/** Tabs with their content, which can lead from one to the next. */
export class Tab<Value extends string | number = number> extends Component<Props<Value>, State<Value>> {
  override state: State<Value> = { tab: this.props.tabs[0]!.value, visited: new Set() };

  /** Goes on to the tab after this one, unless somebody has been there. */
  moveNext = () => {
    const { tabs } = this.props;
    const next = tabs[tabs.findIndex(({ value }) => value === this.state.tab) + 1];
    if (next && !this.state.visited.has(next.value)) this.enter(next.value);
  };

  /** Shows a tab that nobody asked for: it doesn't count as visited. */
  setTab = (tab: Value) => this.setState({ tab });

  private readonly enter = (tab: Value) =>
    this.setState(({ visited }) => ({ tab, visited: new Set(visited).add(tab) }));

  override render() {
    const { tabs, flush, children } = this.props;
    return (
      <>
        <TabStrip flush={flush} tabs={tabs} value={this.state.tab} onChange={this.enter} />
        {children?.(this.state.tab)}
      </>
    );
  }
}
