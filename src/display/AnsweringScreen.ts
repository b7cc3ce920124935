import { Component } from "react";
import type { DisplayAnswerKey } from "@/store/actions/devices/asDisplay";
import { NOT_SENT, type SaleProps } from "./sale";

/** The base of the screens on which a tap is an answer, and the register's next state what comes of it. */
export abstract class AnsweringScreen extends Component<SaleProps, { failure: string | null }> {
  override state: { failure: string | null } = { failure: null };

  protected async answer(key: DisplayAnswerKey, value?: unknown): Promise<void> {
    this.setState({ failure: null });
    if (!(await this.props.actions.confirmDisplay(key, value))) this.setState({ failure: NOT_SENT });
  }
}
