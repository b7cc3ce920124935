/*
 * Shows one checklist run: its tasks with controls while it is open, and its recorded ticks once
 * it has ended. An answer goes from a control or text field through workOn to executeTick, and the
 * display changes when a new instance arrives in the props. Pending task IDs in the state drive
 * the spinners and hold back the completion button. Camera, picture viewer and confirmation are
 * single dialogs shared by the tasks and reached through refs.
 */
import { Component, createRef, type ReactNode } from "react";
import { Keyboard, StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import {
  answerOf,
  type ChecklistInstance,
  type ChecklistItem,
  type ChecklistItemType,
  type ChecklistTick,
  isAnswered,
} from "@/records/checklists";
import { hasId } from "@/store/changeList";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Spinner } from "@/ui/layout/Spinner";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { CameraModal } from "../photos/CameraModal";
import { PictureViewer } from "../photos/PictureViewer";
import { uploadPhoto } from "../photos/uploadPhoto";
import { ANSWERS, CONTROLS } from "./answerControls";
import { ShortLongField } from "./answerFields";
import { completeRun, executeTick } from "./answering";
import { formatTime, RunStatus } from "./RunStatus";

interface State {
  /** The task of every answer that is on its way. */
  pending: number[];
  /**
   * Covers the time between the confirmation and the end of completeRun, during which the button
   * shows as loading.
   */
  isCompleting: boolean;
}

/** One run of a checklist. It shows only what the back office has: an answer appears with its event. */
export class Checklist extends Component<{ instance: ChecklistInstance }, State> {
  private readonly camera = createRef<CameraModal>();
  private readonly viewer = createRef<PictureViewer>();
  private readonly confirm = createRef<ConfirmModal>();

  override state: State = { pending: [], isCompleting: false };

  /** The task spins while the work goes on. */
  private async workOn({ ID }: ChecklistItem, work: Promise<boolean>) {
    Keyboard.dismiss(); // on a tablet a tap elsewhere leaves the keyboard, and what was typed would not be sent
    // An ID is added per answer, so a task with two answers under way is listed twice. The updater
    // form is needed because several answers can overlap.
    this.setState(({ pending }) => ({ pending: [...pending, ID] }));
    const isSaved = await work;
    // Takes out one occurrence, not all of them: with [5, 5, 7], the end of one answer to task 5
    // leaves [5, 7], and the task goes on spinning for the other.
    this.setState(({ pending }) => ({ pending: pending.toSpliced(pending.indexOf(ID), 1) }));
    return isSaved;
  }

  private async takePicture(item: ChecklistItem) {
    // Read before the camera opens, so that the photo is filed with the run it was taken for, even
    // if the props change meanwhile.
    const { instance } = this.props;
    const photo = await this.camera.current!.open();
    // Leaving the camera without a photo ends here, before the task starts to spin.
    if (!photo) return;
    const uploaded = uploadPhoto<string>("shop/image", photo);
    // The spinner covers both the upload and the tick. A failed upload gives null as its key; the
    // work then resolves to false and no tick is sent.
    await this.workOn(
      item,
      uploaded.then((key) => key !== null && executeTick(instance, item, key)),
    );
  }

  private view(tick: ChecklistTick | undefined) {
    // The tick's CONTENT holds the picture's key. Without a tick an empty object is passed, along
    // with the name of a default picture.
    this.viewer.current?.open(getObjectImage(tick ?? {}, "CONTENT", "appicon.png"));
  }

  private readonly complete = async () => {
    // Declining ends the method before anything is sent.
    if (
      !(await this.confirm.current!.open(
        "Complete Checklist?",
        "Once you complete this checklist you cannot reopen it!",
      ))
    )
      return;
    this.setState({ isCompleting: true });
    // The result isn't looked at. The run turns into its closed form when an instance with a
    // DATE_END arrives, not because this call returned.
    await completeRun(this.props.instance);
    this.setState({ isCompleting: false });
  };

  override render() {
    const { instance } = this.props;
    const { pending, isCompleting } = this.state;
    // The loose comparison treats an undefined end like null, so both count as open.
    const isOpen = instance.DATE_END == null;
    return (
      <View style={styles.pane}>
        <KeyboardScrollView contentContainerStyle={styles.content}>
          <TaveText style={styles.title}>{instance.CHECKLIST.NAME}</TaveText>
          <RunStatus run={instance} />
          <View style={styles.items}>
            {isOpen ? instance.CHECKLIST.ITEMS.map(this.renderItem) : instance.TICKS?.map(this.renderComplete)}
          </View>
        </KeyboardScrollView>
        {isOpen && isAnswered(instance) && (
          // An answer that is still on its way would find the run closed.
          <TaveButton
            loading={isCompleting || pending.length > 0}
            containerStyle={styles.complete}
            onPress={this.complete}
          >
            Complete Checklist
          </TaveButton>
        )}
        <CameraModal ref={this.camera} title="Take a Picture" />
        <PictureViewer ref={this.viewer} />
        <ConfirmModal ref={this.confirm} />
      </View>
    );
  }

  private readonly renderItem = (item: ChecklistItem) => {
    // The run is searched for this task's answer at each drawing. Without one, the content is null
    // and no signature is drawn.
    const tick = answerOf(this.props.instance, item);
    const content = tick?.CONTENT ?? null;
    // Resolves to whether the answer was saved, which controls and text fields get back. The run
    // is taken from the props at the moment of the call, not from the drawing.
    const answer = (content: string) => this.workOn(item, executeTick(this.props.instance, item, content));
    const control = {
      item,
      content,
      answer,
      onView: () => this.view(tick),
      onTakePicture: () => this.takePicture(item),
    };
    // Text tasks get their field below the line. The other types depend on an entry in CONTROLS,
    // and a type without one is drawn with its name alone.
    return (
      <Task
        key={item.ID}
        name={item.NAME}
        isOptional={Boolean(item.OPTIONAL)}
        isPending={this.state.pending.includes(item.ID)}
        control={CONTROLS[item.TYPE]?.(control)}
      >
        {isText(item.TYPE) && (
          <ShortLongField label={item.NAME} isLong={item.TYPE === "LONG"} value={content ?? ""} onSubmit={answer} />
        )}
        {tick && this.renderSignature(tick, "")}
      </Task>
    );
  };

  private readonly renderComplete = (tick: ChecklistTick) => {
    // Name and type come from the tick itself, so an ended run reads as it was answered, whatever
    // the template's item says now.
    const { NAME, TYPE, CONTENT: content } = tick;
    // May find nothing if the item is no longer in the checklist. The picture or other control is
    // then left out, while name, text and signature still appear.
    const item = this.props.instance.CHECKLIST.ITEMS.find(hasId(tick.CHECKLIST_ITEM_ID));
    return (
      <Task
        key={tick.TICK_ID}
        name={NAME}
        control={item && ANSWERS[TYPE]?.({ item, content, onView: () => this.view(tick) })}
      >
        {isText(TYPE) && <ShortLongField label={NAME} isLong={TYPE === "LONG"} value={content ?? ""} />}
        {this.renderSignature(tick, "Notes: ")}
      </Task>
    );
  };

  /** Who answered and when, and what they noted. */
  private renderSignature({ FULL_NAME, DATE_CREATED, NOTES }: ChecklistTick, beforeNotes: string) {
    // A tick without a name, be it null or empty, is shown under the employee who closed the run.
    // If that is missing too, the time stands alone.
    const name = FULL_NAME || this.props.instance.CLOSE_EMPLOYEE?.FULL_NAME;
    return (
      <View>
        <TaveText style={[styles.small, styles.signature]}>
          {(name ? `${name} - ` : "") + formatTime(DATE_CREATED)}
        </TaveText>
        {NOTES ? <TaveText style={styles.small}>{beforeNotes + NOTES}</TaveText> : null}
      </View>
    );
  }
}

/**
 * These two types are edited in ShortLongField. Both renderItem and renderComplete ask here, so a
 * new text type has to be added in this place.
 */
const isText = (type: ChecklistItemType) => type === "SHORT" || type === "LONG";

interface TaskProps {
  name: string;
  isOptional?: boolean;
  isPending?: boolean;
  control: ReactNode;
  children: ReactNode;
}

/**
 * The spinner's box keeps its width when empty, so the control beside it doesn't shift when an
 * answer is sent.
 */
const Task = ({ name, isOptional, isPending, control, children }: TaskProps) => (
  <View role="group" aria-label={name} style={styles.task}>
    <View style={styles.line}>
      <View style={styles.label}>
        <TaveText style={styles.name}>{name}</TaveText>
        {isOptional && <TaveText style={styles.optional}>Optional</TaveText>}
      </View>
      <View style={styles.spinner}>{isPending && <Spinner size={SPINNER} color={COLORS.ACCENT} />}</View>
      {control}
    </View>
    {children}
  </View>
);

/**
 * Has to stand above the styles, which read it while the module loads. Task uses it later, when
 * drawing.
 */
const SPINNER = 16;

/**
 * The completion button lies over the scrolling list in the pane's corner. The bottom padding of
 * the content lets the last task be scrolled out from under it.
 */
const styles = StyleSheet.create({
  pane: { flex: 1, overflow: "hidden", borderRadius: RADIUS, backgroundColor: WHITE },
  content: { alignItems: "center", gap: SPACE.S, paddingTop: 40, paddingHorizontal: SPACE.XL, paddingBottom: 84 },
  title: { fontSize: 32, textAlign: "center" },
  items: { width: "100%", maxWidth: 500, marginTop: SPACE.L },
  complete: { position: "absolute", right: SPACE.M, bottom: SPACE.M },
  task: { gap: SPACE.XS, paddingVertical: SPACE.M, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  line: { minHeight: TOUCH, flexDirection: "row", alignItems: "center", gap: SPACE.M },
  label: { flex: 1, flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: SPACE.S },
  name: { flexShrink: 1, fontSize: 18, fontWeight: "500" },
  optional: { fontSize: 14, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  spinner: { width: SPINNER },
  small: { fontSize: 14, fontWeight: "400" },
  signature: { color: COLORS.ACCENT },
});
