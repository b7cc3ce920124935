/*
 * Lists checklist runs in a sidebar, split into those due today and earlier ones, and shows the
 * selected run beside it. Runs and selection come from the store; the component itself keeps just
 * the chosen half and the state of loading. Loading starts on mount, and the list is filtered anew
 * at each drawing, so runs that events bring in find their place without another load.
 */
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import Svg, { Circle } from "react-native-svg";
import { officeTime } from "@/backoffice/officeTime";
import { type ChecklistInstance, dueTime } from "@/records/checklists";
import { hasId } from "@/store/changeList";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { COLORS, WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { Loading } from "@/ui/lists/Loading";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SideRow } from "@/ui/lists/SideRow";
import { SideToggle } from "@/ui/lists/SideToggle";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { startOfBusinessDay } from "@/values/businessDay";
import { Checklist } from "./Checklist";
import { formatTime } from "./RunStatus";

/**
 * The first of each pair is the value that isToday takes when that choice is active.
 */
const DAYS: [boolean, string][] = [
  [true, "Today"],
  [false, "History"],
];

/** The runs of the daily checklists. They are loaded once; events keep them current. */
class ChecklistsScreen extends Component<Connected<"checklists">, { isToday: boolean }> {
  /**
   * The runs themselves go into the store, so the loader's own value is merely true, as a sign
   * that loading has finished.
   */
  private readonly loading = new Loading(this, () => this.props.actions.loadChecklists().then(() => true));

  override state = { isToday: true };

  override componentDidMount() {
    this.loading.load();
  }

  /**
   * Flips the half instead of setting one, which works because there are just two. The sidebar's
   * reset uses it as well.
   */
  private readonly showOtherDays = () => this.setState(({ isToday }) => ({ isToday: !isToday }));

  override render() {
    const { data = [], selected } = this.props.checklists;
    const { isToday } = this.state;
    // Worked out at each drawing, so a screen left open past the start of a new business day moves
    // yesterday's runs to History when it is next drawn.
    const boundary = startOfBusinessDay(officeTime());
    // The >= is evaluated before the ===. A run due after the boundary gives true and is listed
    // when isToday is true; an earlier one gives false and is listed when isToday is false.
    // Archived runs are in neither.
    const listed = data.filter((run) => run.DATE_ARCHIVED === null && dueTime(run) >= boundary === isToday);
    // Searched in the whole data and not in the listed half, so an open run stays in view when the
    // toggle changes. Its ID is the key below, which gives another run a fresh Checklist with no
    // pending answers left over.
    const shown = data.find(hasId(selected));
    const isLoaded = this.loading.value;
    const hasFailed = this.loading.hasFailed && data.length === 0; // they come by themselves when the connection does
    return (
      <BackgroundScreen sides>
        <Sidebar<ChecklistInstance>
          header="Checklists"
          sliceName="checklists"
          ignoreReset
          data={listed}
          question={isToday}
          isValidating={!isLoaded && !hasFailed && data.length === 0}
          toggle={<SideToggle choices={DAYS} value={isToday} onPress={this.showOtherDays} />}
          onReset={this.showOtherDays}
          onRetry={hasFailed ? this.loading.load : undefined}
          renderItem={renderRow}
        />
        {shown ? (
          <Checklist key={shown.ID} instance={shown} />
        ) : (
          <View style={styles.pane}>
            <EmptyPane
              title="Daily Checklists"
              text="Check tasks off as they become due."
              picture={require("../../../assets/images/empty/checklists.png")}
            />
          </View>
        )}
      </BackgroundScreen>
    );
  }
}

export default setupReduxConnection(["checklists"])(ChecklistsScreen);

function renderRow(
  { CHECKLIST, TICKS, DATE_START_BY }: ChecklistInstance,
  color: string,
  _: number,
  isSelected: boolean,
) {
  // Counts ticks, not tasks, so done can be larger than all when a task has several ticks. An
  // empty checklist divides by 1 instead of 0 and shows an empty ring.
  const [done, all] = [TICKS?.length ?? 0, CHECKLIST.ITEMS.length];
  const progress = (
    <View style={styles.progress}>
      <TaveText style={[styles.count, { color }]}>{`${done} / ${all}`}</TaveText>
      <Ring share={done / (all || 1)} color={isSelected ? WHITE : COLORS.ACCENT} />
    </View>
  );
  return <SideRow title={CHECKLIST.NAME} color={color} end={progress} detail={formatTime(DATE_START_BY)} />;
}

const RING = { cx: 12, cy: 12, r: 10, strokeWidth: 4, fill: "none" };
/**
 * The circumference, about 62.8 for a radius of 10, is the length that a full ring's dash must
 * have.
 */
const AROUND = 2 * Math.PI * RING.r;

/**
 * Draws a faint full circle and over it a dash as long as the share. At 3 of 4 the dash is about
 * 47.1, and the gap of 62.8 keeps a second dash from starting. The turn by -90 degrees moves the
 * start from the right to the top, and a share above 1 is capped.
 */
const Ring = ({ share, color }: { share: number; color: string }) => (
  <Svg width={24} height={24}>
    <Circle {...RING} stroke={color} opacity={0.25} />
    <Circle
      {...RING}
      stroke={color}
      transform="rotate(-90 12 12)"
      strokeDasharray={[Math.min(share, 1) * AROUND, AROUND]}
    />
  </Svg>
);

const styles = StyleSheet.create({
  pane: { flex: 1, justifyContent: "center", borderRadius: RADIUS, backgroundColor: WHITE },
  progress: { flexDirection: "row", alignItems: "center", gap: SPACE.S },
  count: { fontSize: 16, fontWeight: "500" },
});
