import { Component, type Ref } from "react";
import { FlatList, StyleSheet } from "react-native";
import { searchPatrons } from "@/backoffice/patrons";
import type { Patron } from "@/records/customers";
import { Standing } from "@/ui/buttons/Standing";
import { LONG_AGO } from "@/ui/buttons/strayTaps";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { showPhone } from "./contact";

interface Props {
  search: string;
  onPress: (patron: Patron) => void;
  innerRef?: Ref<FlatList<Patron>>;
}

interface State {
  patrons: Patron[];
  /** The search that they answer. */
  found: string | null;
  /** When others have come in the place of such as were there. */
  since: number;
  /** What stands under the rows. */
  note: string | null;
}

/** Somebody who types fast costs the back office one search a second. */
const POLL = 1000;

/** The patrons who answer a search, from the back office, a page at a time. */
export class PatronList extends Component<Props, State> {
  override state: State = { patrons: [], found: null, since: LONG_AGO, note: "Searching…" };
  /** What was asked for last; null when that has to be asked again. */
  private prevSearch: string | null = null;
  /** The search whose rows are shown, while more of them can be asked for. */
  private pageable: string | null = null;
  private poll?: ReturnType<typeof setInterval>;

  override componentDidMount() {
    this.fetchPatrons();
    this.poll = setInterval(this.fetchPatrons, POLL);
  }

  override componentWillUnmount() {
    clearInterval(this.poll);
  }

  private readonly fetchPatrons = async () => {
    const { search } = this.props;
    if (search === this.prevSearch) return;
    this.prevSearch = search;
    this.pageable = null;
    const patrons = await searchPatrons(search).catch(() => null);
    if (search !== this.prevSearch) return;
    if (!patrons) {
      this.prevSearch = null;
      return this.setState({ note: "Patrons can't be searched right now." });
    }
    this.pageable = search;
    const note = patrons.length ? null : "No patrons found";
    const since = this.state.patrons.length > 0 ? performance.now() : LONG_AGO;
    this.setState({ patrons, found: search, since, note });
  };

  private readonly fetchNext = async () => {
    const { patrons } = this.state;
    const search = this.pageable;
    if (search === null || patrons.length === 0) return;
    this.pageable = null;
    const page = await searchPatrons(search, patrons.at(-1)).catch(() => null);
    if (search !== this.prevSearch || patrons !== this.state.patrons) return;
    if (page?.length !== 0) this.pageable = search;
    if (page?.length) this.setState({ patrons: [...patrons, ...page] });
  };

  override render() {
    const { patrons, found, since, note } = this.state;
    const isCurrent = found === this.props.search;
    return (
      <Standing since={since}>
        <FlatList
          ref={this.props.innerRef}
          data={patrons}
          extraData={isCurrent}
          keyExtractor={({ ID }) => String(ID)}
          renderItem={({ item }) => (
            <PatronRow patron={item} disabled={!isCurrent} onPress={() => this.props.onPress(item)} />
          )}
          ListHeaderComponent={note ? <TaveText style={styles.note}>{note}</TaveText> : null}
          onEndReached={this.fetchNext}
          onEndReachedThreshold={0.5}
          keyboardShouldPersistTaps="always"
          style={styles.list}
        />
      </Standing>
    );
  }
}

interface RowProps {
  patron: Patron;
  /** More has been typed since: it may be somebody else who is looked for. */
  disabled: boolean;
  onPress: () => void;
}

function PatronRow({ patron: { FULL_NAME, PHONE, EMAIL }, disabled, onPress }: RowProps) {
  const contacts = [PHONE && showPhone(PHONE), EMAIL].filter(Boolean);
  return (
    <Touchable disabled={disabled} onPress={onPress} style={[styles.row, disabled && styles.outdated]}>
      <TaveText numberOfLines={1}>{FULL_NAME || "Unnamed Patron"}</TaveText>
      <TaveText style={styles.contacts}>{contacts.join(" \n") || "No phone attached"}</TaveText>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { marginTop: SPACE.L },
  note: { padding: SPACE.L, fontSize: 18, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  row: { paddingVertical: SPACE.M, paddingHorizontal: SPACE.S, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  outdated: { opacity: 0.4 },
  contacts: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
