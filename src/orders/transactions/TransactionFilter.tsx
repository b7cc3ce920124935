/*
 * Edits a draft of the search filter for past tickets in a sheet. `open` copies the filter from
 * the store into state, the boxes and date pickers change only that state, and `apply` turns it
 * back into the store's form and closes the sheet. A draft that was not applied is overwritten at
 * the next `open`.
 */
import { Component, createRef, type ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { Time } from "@/records/common";
import type { DateCondition, TicketSearchFilter } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Sheet } from "@/ui/dialogs/Sheet";
import { Checkmark } from "@/ui/fields/Checkmark";
import { DatePicker } from "@/ui/pickers/DatePicker";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toggled } from "@/values/lists";

const pick = ({ transaction, menu }: RootState) => ({ filter: transaction.filter, orderTypes: menu.orderTypes });

/** The filter while it is being changed. */
interface State {
  types: number[];
  platforms: string[];
  /**
   * One of the values in `TIMES`, or an empty list when neither box is ticked.
   */
  time: TicketSearchFilter["DATE_SCHEDULED"];
  /**
   * Conditions only, one for each end of the range. The entry for sorting is taken out by `open`
   * and put back by `apply`.
   */
  dates: DateCondition[];
}

/**
 * Both the first state and what Reset applies, so it must not be changed in place.
 */
const EVERYTHING: State = { types: [], platforms: [], time: [], dates: [] };

/** Narrows the past tickets. Nothing changes in the list until it is applied, or reset. */
class TransactionFilter extends Component<ReturnType<typeof pick> & WithActions, State> {
  override state = EVERYTHING;
  private readonly sheet = createRef<Sheet>();

  open = () => {
    const { TICKET_TYPE_ID, PLATFORM, DATE_SCHEDULED, DATE_SENT } = this.props.filter;
    // DATE_SENT also holds the entry that sorts, which has no RANGE. Left in, it would be kept
    // among the dates, and `apply` would add another one each time.
    const dates = DATE_SENT.filter((entry) => "RANGE" in entry);
    this.setState({ types: TICKET_TYPE_ID, platforms: PLATFORM, time: DATE_SCHEDULED, dates });
    this.sheet.current?.open();
  };

  /**
   * Takes the draft as an argument, so that Reset can apply `EVERYTHING` at once without waiting
   * for setState. The state itself stays as it was until `open` reads the store again.
   */
  private apply({ types, platforms, time, dates }: State) {
    // Platforms are picked from a fixed list, so they come out in the same order however they were
    // ticked, and a value not on it is dropped. The sorting goes along only when there is a date
    // to search by.
    const filter: TicketSearchFilter = {
      TICKET_TYPE_ID: types,
      PLATFORM: ["POS", "MOBILE", "WEB", "KIOSK"].filter((platform) => platforms.includes(platform)),
      DATE_SCHEDULED: time,
      DATE_SENT: dates.length > 0 ? [...dates, { ASC: "Tickets.ID" }] : [],
    };
    this.props.actions.updateSlice({ transaction: { filter } });
    this.sheet.current?.close();
  }

  /**
   * Sets one end of the range and leaves the other alone.
   */
  private setDate(RANGE: DateCondition["RANGE"], VALUE: Time) {
    const { dates } = this.state;
    // When the range is not there yet, the index is -1 and the entry goes to the end, where there
    // is nothing to remove. With only BEFORE set, AFTER is added at index 1; setting BEFORE again
    // replaces index 0.
    const at = dates.findIndex((date) => date.RANGE === RANGE);
    this.setState({
      dates: dates.toSpliced(at < 0 ? dates.length : at, 1, { RANGE, KEY: "Tickets.DATE_SENT", VALUE }),
    });
  }

  override render() {
    return (
      <Sheet ref={this.sheet} anchor="center" width={780} animated={false} label="Filter" style={styles.sheet}>
        {() => (
          <>
            <ScrollView>{this.renderChoices()}</ScrollView>
            <View style={styles.pair}>
              <TaveButton alt flex onPress={() => this.apply(EVERYTHING)}>
                Reset
              </TaveButton>
              <TaveButton flex onPress={() => this.apply(this.state)}>
                Apply
              </TaveButton>
            </View>
          </>
        )}
      </Sheet>
    );
  }

  private renderChoices() {
    const { types, platforms, time, dates } = this.state;
    // The label serves as key unless another is given. Order types give their ID, as their names
    // come from the menu and might be the same.
    const box = (label: string, value: boolean, onPress: () => void, key: string | number = label) => (
      <Checkmark
        key={key}
        label={label}
        value={value}
        onPress={onPress}
        containerStyle={styles.box}
        textStyle={styles.label}
      />
    );
    const date = (range: DateCondition["RANGE"], name: string) => (
      <DatePicker
        time="datetime"
        title={name}
        placeholder={name}
        value={dates.find(({ RANGE }) => RANGE === range)?.VALUE}
        onChange={(value) => this.setDate(range, value)}
      />
    );
    // The two boxes for the order time exclude each other: ticking one replaces the other, and
    // tapping the ticked one clears the choice. Order types and platforms can be combined freely.
    return (
      <>
        <Group title="Order Type">
          {this.props.orderTypes
            .filter(({ ENABLED, ARCHIVED }) => ENABLED && !ARCHIVED)
            .map(({ ID, NAME }) =>
              box(NAME, types.includes(ID), () => this.setState({ types: toggled(types, ID) }), ID),
            )}
        </Group>
        <Group title="Platform">
          {Object.entries(PLATFORMS).map(([value, label]) =>
            box(label, platforms.includes(value), () => this.setState({ platforms: toggled(platforms, value) })),
          )}
        </Group>
        <Group title="Order Time">
          {TIMES.map(([value, label]) =>
            box(label, time === value, () => this.setState({ time: time === value ? [] : value })),
          )}
        </Group>
        <Group title="Date Sent">
          <View style={[styles.pair, styles.dates]}>
            {date("AFTER", "Select Start")}
            {date("BEFORE", "Select End")}
          </View>
        </Group>
      </>
    );
  }
}

/**
 * The keys are what the filter stores. A new one has to be added to the list in `apply` as well,
 * or its tick is lost there.
 */
const PLATFORMS = { POS: "POS", WEB: "Web Order", MOBILE: "App Order", KIOSK: "Kiosk Order" };
const TIMES = [
  ["NULL", "ASAP"],
  ["NOT NULL", "Scheduled"],
] as const;

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <View role="group" aria-label={title} style={styles.group}>
    <TaveText>{title}</TaveText>
    <View style={styles.boxes}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  sheet: { maxHeight: "96%", padding: SPACE.XXL },
  group: { marginBottom: SPACE.XL },
  boxes: { flexDirection: "row", flexWrap: "wrap" },
  box: { width: "25%", minHeight: 44, marginTop: SPACE.XS },
  label: { flexShrink: 1 },
  pair: { flexDirection: "row", gap: SPACE.L },
  dates: { flex: 1, marginTop: SPACE.M },
});

/**
 * The screen calls `open` through a ref on this connected component, so the ref has to reach the
 * class inside.
 */
export default setupReduxConnection(pick)(TransactionFilter);
