import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import {
  canLookUpAddresses,
  type GeocodedAddress,
  getAddress,
  getAutoComplete,
  type Suggestion,
} from "@/backoffice/addressLookup";
import { logConsole } from "@/backoffice/log";
import type { Address } from "@/records/customers";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { FormError } from "@/ui/fields/FormError";
import { ModalText } from "@/ui/fields/ModalText";
import { Reveal } from "@/ui/layout/Reveal";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

/** What a suggestion fills in. A part that the service doesn't know is empty. */
export type PickedAddress = Required<Omit<Address, "ID" | "LINE_TWO" | "NOTES">>;

interface Props {
  value: string;
  onChangeText: (text: string) => void;
  onPick: (address: PickedAddress) => void;
  label?: string;
  placeholder?: string;
  hideHeader?: boolean;
  error?: string | null;
}

interface State {
  suggestions: Suggestion[];
  /** Why there are no suggestions, or why the one that was tapped filled nothing in. */
  problem: string | null;
}

/** The street of an address, with the addresses that it may be listed below it. */
export class StreetField extends Component<Props, State> {
  override state: State = { suggestions: [], problem: null };
  private readonly field = createRef<ModalText>();
  /** Answers come in any order: only that to the latest letter or tap counts. */
  private questions = 0;

  override componentWillUnmount() {
    this.questions++;
  }

  focus = () => this.field.current?.focus();

  private readonly type = async (text: string) => {
    this.props.onChangeText(text);
    this.setState({ problem: null });
    const question = ++this.questions;
    try {
      const suggestions = text.trim() && canLookUpAddresses() ? await getAutoComplete(text) : [];
      if (question === this.questions) this.setState({ suggestions });
    } catch {
      if (question === this.questions) this.setState({ problem: "Addresses can't be looked up right now." });
    }
  };

  private async pick({ description }: Suggestion) {
    const question = ++this.questions;
    const found = await getAddress(description).catch((failure) => logConsole("The address can't be found", failure));
    if (question !== this.questions) return;
    if (!found) return this.setState({ problem: "This address could not be looked up. Please try again." });
    this.setState({ suggestions: [], problem: null });
    this.field.current?.blur();
    this.props.onPick(toAddress(found));
  }

  override render() {
    const { value, label = "Address", placeholder = "Street address", hideHeader, error } = this.props;
    const { suggestions, problem } = this.state;
    return (
      <View>
        <ModalText
          ref={this.field}
          label={label}
          hideHeader={hideHeader}
          placeholder={placeholder}
          autoCorrect={false}
          value={value}
          onChangeText={this.type}
        />
        <FormError error={canLookUpAddresses() ? (problem ?? error) : "This device can't look addresses up."} />
        {problem && <Reveal key={problem} />}
        {suggestions.length > 0 && (
          <Reveal>
            <View style={styles.list}>
              {suggestions.map((suggestion) => (
                <Touchable key={suggestion.place_id} onPress={() => this.pick(suggestion)} style={styles.row}>
                  <Icon name="map-marker-alt" size={18} color={COLORS.ACCENT} />
                  <TaveText numberOfLines={1} style={styles.text}>
                    {suggestion.description}
                  </TaveText>
                </Touchable>
              ))}
            </View>
          </Reveal>
        )}
      </View>
    );
  }
}

const toAddress = (found: GeocodedAddress): PickedAddress => ({
  LINE_ONE: `${found.street_number?.short ?? ""} ${found.route?.long ?? ""}`,
  CITY: found.locality?.long ?? "",
  STATE: found.administrative_area_level_1?.short ?? "",
  ZIPCODE: found.postal_code?.short ?? "",
  LATITUDE: found.latitude,
  LONGITUDE: found.longitude,
});

const styles = StyleSheet.create({
  // Among the fields, not over them: Android gives no taps to what sticks out of its parent.
  list: {
    marginTop: SPACE.S,
    paddingVertical: SPACE.XS,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
    boxShadow: SHADOWS.SUGGESTIONS,
  },
  row: { height: 48, flexDirection: "row", alignItems: "center", gap: SPACE.L, paddingHorizontal: SPACE.XL },
  text: { flex: 1, fontSize: 18, fontWeight: "400" },
});
