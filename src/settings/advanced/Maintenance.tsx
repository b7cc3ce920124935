/*
 * Offers the maintenance tasks of a device: setting up anew, restarting, logging out and sending
 * its logs, plus a choice of update channel that starts hidden. Each button is a `Task`, which
 * owns one `Submission` and runs its `send` through it, with `done` and `failed` as the outcomes.
 * The tasks that disturb a running register ask `mayLeaveRegister` before they touch the store or
 * the session.
 */
import { useNavigation } from "@react-navigation/native";
import { useReducer, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { executeForceLogout } from "@/access/leaveRegister";
import { deliverException, LOG_SEVERITY } from "@/backoffice/log";
import { systemAlert } from "@/platform/alert";
import { updates } from "@/platform/updates";
import { changeUpdateChannel } from "@/store/actions/session/leaveMode";
import { loadSetupInformation, resetStore } from "@/store/actions/session/session";
import type { Dispatch, RootState } from "@/store/reducer";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Submission } from "@/ui/dialogs/Submission";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SettingsRow } from "@/ui/settings/SettingsRow";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { tellError } from "@/ui/settings/tellError";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { mayLeaveRegister } from "../mayLeaveRegister";
import { channels } from "./channels";

/** What support asks for on the phone. A long press on the restart reveals the update channels. */
export function Maintenance() {
  const dispatch = useDispatch<Dispatch>();
  const navigation = useNavigation();
  // The dropdown marks the channel whose `value` equals this key, so it has to be one of the
  // values in `channels` to show as chosen.
  const channel = useSelector(({ auth }: RootState) => auth.codePushToken);
  const location = useSelector(({ shop }: RootState) => shop.location);
  const [showsChannels, setShowsChannels] = useState(false);

  // A null choice ends here before any question is asked. A rejected change is swallowed, so the
  // dropdown goes on showing whatever key the store holds.
  const changeChannel = async (key: string | null) => {
    if (key && (await mayLeaveRegister())) await dispatch(changeUpdateChannel(key)).catch(ignore);
  };
  // Nothing is caught here: a failed load rejects, skips the navigation and reaches the `failed`
  // of its `Task`.
  const setUpAnew = async () => {
    if (!(await mayLeaveRegister())) return;
    await dispatch(loadSetupInformation());
    // Loading takes time, and someone who has moved to another screen meanwhile shouldn't be
    // pulled away from it.
    if (navigation.isFocused()) navigation.navigate("Setup");
  };
  const logOut = async () => {
    if (!(await mayLeaveRegister())) return;
    try {
      // The call isn't awaited, so the catch takes what is thrown during the call itself; the
      // store is then reset directly.
      executeForceLogout();
    } catch {
      dispatch(resetStore());
    }
  };
  // Spread into a `Task`, so the names must match its props. The location goes along to tell where
  // the report came from.
  const report = {
    send: () => deliverException("POS_REPORTED_ERRORS", LOG_SEVERITY.fatal, { location }),
    done: () => systemAlert("Success!", "The logs for this device have been sent to our engineering team."),
    failed: tellError,
  };

  return (
    <SettingsSection>
      {showsChannels && (
        <SettingsRow label="Select POS Mode">
          <Dropdown placeholder="Select POS Mode" items={channels} value={channel} onChange={changeChannel} />
        </SettingsRow>
      )}
      <View style={styles.buttons}>
        <Task label="Crash App" send={setUpAnew} failed={tellError} />
        <Task label="Restart App" send={updates.restart} onLongPress={() => setShowsChannels(true)} />
        <Task label="Force Logout" send={logOut} />
        <Task label="Report Errors" {...report} />
      </View>
    </SettingsSection>
  );
}

interface TaskProps {
  label: string;
  send: () => Promise<unknown>;
  done?: () => void;
  /** Without it, a failure shows nothing. */
  failed?: () => undefined;
  onLongPress?: () => void;
}

/** A button that spins until its work has ended. */
function Task({ label, onLongPress, failed = () => undefined, ...steps }: TaskProps) {
  // The count is never read. It only has to differ each time (0, 1, 2), because React may skip a
  // render when the state stays the same.
  const [, forceUpdate] = useReducer((count: number) => count + 1, 0);
  // Made once by the lazy initialiser and kept for the life of the button. A new one in each
  // render would forget that work is under way, and the spinner would be lost.
  const [work] = useState(() => new Submission({ forceUpdate }));
  return (
    <TaveButton loading={work.isBusy} onPress={() => work.run({ ...steps, failed })} onLongPress={onLongPress}>
      {label}
    </TaveButton>
  );
}

const styles = StyleSheet.create({ buttons: { gap: SPACE.L, marginBottom: SPACE.M } });
