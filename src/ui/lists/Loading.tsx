import { StyleSheet, View } from "react-native";
import { TaveButton } from "../buttons/TaveButton";
import { TextLink } from "../buttons/TextLink";
import { COLORS } from "../colors";
import { Spinner } from "../layout/Spinner";
import { RADIUS, SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { useReconnect } from "./useReconnect";

/** What a card or a dialog reads from the back office. Of loads that overlap, the one begun last counts. */
export class Loading<Value> {
  /** Null until it has come. A later load that fails leaves it as it is. */
  value: Value | null = null;
  hasFailed = false;
  private turn = 0;

  constructor(
    private readonly owner: { forceUpdate(): void },
    private readonly fetch: () => Promise<Value>,
  ) {}

  /** Never fails. */
  readonly load = async (): Promise<void> => {
    const turn = this.start(this.value);
    const outcome = await this.fetch().then(
      (value) => ({ value, hasFailed: false }),
      () => ({ hasFailed: true }),
    );
    if (turn !== this.turn) return;
    Object.assign(this, outcome);
    this.owner.forceUpdate();
  };

  /** Starts again from this, or from nothing: what is under way counts no longer. */
  start(value: Value | null = null): number {
    this.value = value;
    this.hasFailed = false;
    this.owner.forceUpdate();
    return ++this.turn;
  }
}

/** How far it is, for whoever keeps what was loaded elsewhere. */
export type Load = "loading" | "failed" | "done";

interface Props {
  loading: { hasFailed: boolean; load: () => unknown };
  /** "The drawer". */
  what: string;
}

/** In the place of what hasn't come: a spinner, or another try and a way back. */
export function NotLoaded({ loading, what, onBack }: Props & { onBack?: () => void }) {
  useReconnect(() => loading.hasFailed && loading.load());
  return (
    <View style={styles.place}>
      {loading.hasFailed ? (
        <>
          <TaveText role="alert" style={styles.text}>{`${what} could not be loaded.`}</TaveText>
          <View style={styles.buttons}>
            {onBack && (
              <TaveButton alt onPress={onBack}>
                Back
              </TaveButton>
            )}
            <TaveButton onPress={loading.load}>Try Again</TaveButton>
          </View>
        </>
      ) : (
        <Spinner size={64} color={COLORS.ACCENT} />
      )}
    </View>
  );
}

/** Above figures that could not be read again. */
export function OutOfDate({ loading, what }: Props) {
  useReconnect(() => loading.hasFailed && loading.load());
  return loading.hasFailed ? (
    <View style={styles.notice}>
      <TaveText role="alert" style={styles.noticeText}>
        {`${what} could not be reloaded: these figures may be out of date.`}
      </TaveText>
      <TextLink inRow onPress={loading.load}>
        Try Again
      </TextLink>
    </View>
  ) : null;
}

const styles = StyleSheet.create({
  place: { minHeight: 200, alignItems: "center", justifyContent: "center", gap: SPACE.XL },
  text: { fontSize: 20, fontWeight: "500", textAlign: "center" },
  buttons: { flexDirection: "row", gap: SPACE.L },
  notice: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    padding: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: COLORS.NON_ACTIVE,
  },
  noticeText: { flex: 1, fontSize: 16, fontWeight: "500", color: COLORS.RED },
});
