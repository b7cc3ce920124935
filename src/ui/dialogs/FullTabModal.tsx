/*
 * Joins a strip of tabs to a large sheet and draws the content of the current tab alone. The tab
 * is kept here, outside the sheet, so closing and opening again returns to the tab last shown.
 */
import { Component, createRef, type ReactNode } from "react";
import { type Tab, TabStrip } from "../layout/TabStrip";
import { FullCenterModal } from "./FullCenterModal";

interface Props {
  tabs: Tab[];
  /** Comes before the new tab shows. */
  onTabChange?: (value: number) => void;
  children: (tab: number) => ReactNode;
}

/** A large dialog with tabs. */
export class FullTabModal extends Component<Props, { tab: number }> {
  private readonly frame = createRef<FullCenterModal>();

  override state = { tab: 0 };

  open = () => this.frame.current?.open();
  close = () => this.frame.current?.close();
  getTab = () => this.state.tab;
  /**
   * Moves to a tab from code, without a call of `onTabChange`; only a change in the strip makes
   * that.
   */
  setTab = (tab: number) => this.setState({ tab });

  override render() {
    const { tabs, onTabChange, children } = this.props;
    const { tab } = this.state;
    const change = (value: number) => {
      onTabChange?.(value);
      this.setTab(value);
    };
    return (
      <FullCenterModal ref={this.frame}>
        <TabStrip tabs={tabs} value={tab} onChange={change} />
        {children(tab)}
      </FullCenterModal>
    );
  }
}
