/*
 * Sets which sound this device plays for new tickets and how often, with a button after each
 * choice to hear it. The choices save device settings, while the test buttons dispatch the sound
 * action directly. The lists of choices are worked out once, when the module loads.
 */
import { StyleSheet } from "react-native";
import { useDispatch } from "react-redux";
import { SOUND_TYPE, type SOUNDS } from "@/records/sounds";
import { playSound } from "@/store/actions/devices/playSound";
import type { Dispatch } from "@/store/reducer";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { plainChoices } from "@/ui/fields/choices";
import { SettingsChoice } from "@/ui/settings/SettingsChoice";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { SPACE } from "@/ui/sizes";

export function SoundOptions() {
  const dispatch = useDispatch<Dispatch>();
  // A plain function that returns an element, so each use passes its label and mode. Both buttons
  // ask for the incoming order sound and not for a particular file; they differ in `playOnce`,
  // which is false where the looping is to be heard.
  const renderTest = (label: string, playOnce: boolean) => (
    <TaveButton
      alt
      containerStyle={styles.test}
      onPress={() => dispatch(playSound(SOUND_TYPE.ORDER_INCOMING, playOnce))}
    >
      {label}
    </TaveButton>
  );
  return (
    <SettingsSection title="SOUND OPTIONS" description="Enable certain sounds to play during different actions.">
      <SettingsItems device rows={switches} />
      <SettingsChoice
        device
        iKey="SOUND_INCOMING_ORDER"
        label="New Ticket Sound"
        description="The sound to be played during a new ticket"
        choices={sounds}
      />
      {renderTest("Test New Ticket Sound", true)}
      <SettingsChoice
        device
        iKey="SOUND_LOOPS"
        label="Sound Looping"
        description="How many times in a row do you want to play this sound"
        choices={loops}
      />
      {renderTest("Test Sound with Looping", false)}
    </SettingsSection>
  );
}

/**
 * The second switch narrows the first and, by its description, matters only while that one is on.
 */
const switches: SwitchRow<true>[] = [
  ["CHECKOUT_SOUND", "Sound on new ticket", "When a new ticket is created, the device will make a sound."],
  [
    "CHECKOUT_MOBILE_SOUND",
    "Only sound when ticket is mobile or web",
    "If the 'sound on new ticket' setting is enabled, the sound will only play on mobile and web orders.",
  ],
];

/**
 * The `Record` type ties this to `SOUNDS`: a sound added there without a name here, or a name
 * without its sound, is a type error.
 */
const names: Record<keyof typeof SOUNDS, string> = {
  BEEP_BOOP: "Beep Boop",
  DING: "Ding",
  DOUBLE_BING: "Double Bing",
  LOFI: "Lofi",
  MARIMBA: "Marimba",
  OUCH: "Ouch",
  PHONE: "Phone",
  POSITIVE: "Positive",
};
/**
 * The key is what gets saved and the name what is shown: `BEEP_BOOP` becomes the label "Beep Boop"
 * with the value "BEEP_BOOP". This must stay below `names`, which it reads at load.
 */
const sounds = Object.entries(names).map(([value, label]) => ({ label, value }));
/**
 * Texts and not numbers, so the choice is saved as "3", not 3.
 */
const loops = plainChoices("1", "2", "3", "4", "5");

const styles = StyleSheet.create({ test: { marginBottom: SPACE.XL } });
