/*
 * Lets the user narrow the gift cards by the locations and the span of time in which they were
 * made. The dialog works on a draft in its own state, which reaches the store's `cards.filter`
 * only through "Apply"; "Reset" writes an empty filter instead, and both close the dialog. Opening
 * it takes the ticks from the store again, while the dates stay as they were last picked. The
 * locations are loaded on mounting, and once more on opening if that failed.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { fetchFranchiseLocations } from "@/backoffice/giftCards";
import type { Time } from "@/records/common";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import type { CardsState } from "@/store/slices/cards";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { FormModal } from "@/ui/dialogs/FormModal";
import { Checkmark } from "@/ui/fields/Checkmark";
import { ModalElement } from "@/ui/fields/ModalElement";
import { Loading, NotLoaded } from "@/ui/lists/Loading";
import { DatePicker } from "@/ui/pickers/DatePicker";
import { SPACE } from "@/ui/sizes";
import { toggled } from "@/values/lists";

const pick = ({ cards }: RootState) => ({ filter: cards.filter });

interface State {
  /**
   * The `ID`s of the ticked locations, a draft until it is applied.
   */
  chosen: number[];
  /** As last picked here, also after "Reset". */
  start: Time | null;
  end: Time | null;
}

/** Narrows the gift cards to where and when they were made. */
class CardFilter extends Component<ReturnType<typeof pick> & WithActions, State> {
  override state: State = { chosen: [], start: null, end: null };
  private readonly modal = createRef<FormModal>();
  private readonly locations = new Loading(this, fetchFranchiseLocations);

  override componentDidMount() {
    this.locations.load();
  }

  open = () => {
    // Only a failed load is repeated; locations that are already there are used again.
    if (this.locations.hasFailed) this.locations.load();
    // The ticks start from the filter in force, so those that were never applied are dropped here.
    this.setState({ chosen: this.props.filter.LOCATION_ID });
    this.modal.current?.open();
  };

  /**
   * Works on the state that the previous update left, so two quick taps both count.
   */
  private toggle(id: number) {
    this.setState(({ chosen }) => ({
      chosen: toggled(chosen, id),
    }));
  }

  /**
   * Takes a complete filter: both callers name the locations and the dates, so neither part of the
   * old filter is left standing by omission.
   */
  private apply(filter: CardsState["filter"]) {
    this.props.actions.updateSlice({ cards: { filter } });
    this.modal.current?.close();
  }

  override render() {
    return (
      <FormModal ref={this.modal} title="Filter Gift Cards">
        {() => this.renderForm()}
      </FormModal>
    );
  }

  private renderForm() {
    const { chosen, start, end } = this.state;
    // `as const` keeps "datetime" a literal type, where it would otherwise widen to `string`.
    const picker = (placeholder: string) =>
      ({ time: "datetime", placeholder, title: placeholder, format: "h:mma MM/DD/YY" }) as const;
    // The dates and the buttons work before the locations are there: "Apply" then sends the ticks
    // taken over in `open`. It always sends both ends of the span, null where none was picked,
    // whereas "Reset" sends an empty list in place of that object.
    return (
      <>
        <ModalElement
          simple
          label="Location Created"
          textInputStyle={[styles.locations, !this.locations.value && styles.waiting]}
        >
          {this.locations.value?.map(({ ID, NAME }) => (
            <Checkmark
              key={ID}
              label={NAME}
              value={chosen.includes(ID)}
              onPress={() => this.toggle(ID)}
              containerStyle={styles.location}
            />
          ))}
          {!this.locations.value && <NotLoaded loading={this.locations} what="The locations" />}
        </ModalElement>
        <ModalElement simple label="Date Created" textInputStyle={styles.row}>
          <DatePicker {...picker("Select Start")} value={start} onChange={(time) => this.setState({ start: time })} />
          <DatePicker {...picker("Select End")} value={end} onChange={(time) => this.setState({ end: time })} />
        </ModalElement>
        <View style={[styles.row, styles.buttons]}>
          <TaveButton flex alt onPress={() => this.apply({ LOCATION_ID: [], DATE_CREATED: [] })}>
            Reset
          </TaveButton>
          <TaveButton flex onPress={() => this.apply({ LOCATION_ID: chosen, DATE_CREATED: { start, end } })}>
            Apply
          </TaveButton>
        </View>
      </>
    );
  }
}

const styles = StyleSheet.create({
  locations: { flexWrap: "wrap", gap: SPACE.XL },
  waiting: { justifyContent: "center" },
  location: { marginTop: 0 },
  row: { flexDirection: "row", gap: SPACE.L },
  buttons: { marginTop: SPACE.XXL },
});

export default setupReduxConnection(pick)(CardFilter);
