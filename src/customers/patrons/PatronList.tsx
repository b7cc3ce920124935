import { Component, type Ref } from "react";
import { FlatList, StyleSheet } from "react-native";
import { searchPatrons } from "@/backoffice/patrons";
import type { Patron } from "@/records/customers";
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
  /** What stands under the rows. */
  note: string | null;
}

/** Somebody who types fast costs the back office one search a second. */
const POLL = 1000;

/** The patrons who answer a search, from the back office, a page at a time. */
export class PatronList extends Component<Props, State> {
  override state: State = { patrons: [], note: "Searching…" };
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
    this.setState({ patrons, note: patrons.length ? null : "No patrons found" });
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
    const { patrons, note } = this.state;
    return (
      <FlatList
        ref={this.props.innerRef}
        data={patrons}
        keyExtractor={({ ID }) => String(ID)}
        renderItem={({ item }) => <PatronRow patron={item} onPress={() => this.props.onPress(item)} />}
        ListHeaderComponent={note ? <TaveText style={styles.note}>{note}</TaveText> : null}
        onEndReached={this.fetchNext}
        onEndReachedThreshold={0.5}
        keyboardShouldPersistTaps="always"
        style={styles.list}
      />
    );
  }
}

function PatronRow({ patron: { FULL_NAME, PHONE, EMAIL }, onPress }: { patron: Patron; onPress: () => void }) {
  const contacts = [PHONE && showPhone(PHONE), EMAIL].filter(Boolean);
  return (
    <Touchable onPress={onPress} style={styles.row}>
      <TaveText numberOfLines={1}>{FULL_NAME || "Unnamed Patron"}</TaveText>
      <TaveText style={styles.contacts}>{contacts.join(" \n") || "No phone attached"}</TaveText>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { marginTop: SPACE.L },
  note: { padding: SPACE.L, fontSize: 18, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  row: { paddingVertical: SPACE.M, paddingHorizontal: SPACE.S, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  contacts: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
