/*
 * Asks in a confirm dialog, shown through `open`, and restarts the app only after a yes.
 */
import { Component, createRef } from "react";
import { updates } from "@/platform/updates";
import { getStore } from "@/running";
import { untilSettingsSaved } from "@/store/actions/session/saveSettings";
import { ConfirmModal } from "../dialogs/ConfirmModal";

/** For a setting that counts from the next start on. */
export class RestartQuestion extends Component {
  private readonly question = createRef<ConfirmModal>();

  open = async () => {
    const text = "A restart is required for this change to go into affect. We you like to restart now?";
    if (await this.question.current?.open("Restart Required", text)) {
      // Awaited first, so that the restart doesn't overtake the save; if this fails, there is no
      // restart.
      await getStore()!.dispatch(untilSettingsSaved());
      await updates.restart();
    }
  };

  override render() {
    return <ConfirmModal ref={this.question} hideLogo />;
  }
}
