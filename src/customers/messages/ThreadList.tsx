/*
 * Groups the flat list of texts into threads, narrows them by the search or by the unread/read
 * toggle, and draws what is left in a sidebar. Before a row is drawn, its thread is boiled down to
 * the few plain values the row shows, so that memoized rows can tell whether anything changed for
 * them. The toggle is the only state held here; the texts, the search and the open thread come in
 * as props. Marking a thread as read is a request to the back office, and the badge follows the
 * texts passed in, not that request.
 */
import { memo, useMemo, useState } from "react";
import { StyleSheet, View } from "react-native";
import { markThreadRead } from "@/backoffice/supportTexts";
import type { SupportText } from "@/records/shop";
import { COLORS, WHITE } from "@/ui/colors";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SideToggle } from "@/ui/lists/SideToggle";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { getFormattedPhone } from "@/values/phone";
import { withoutControls } from "@/values/text";
import { countUnread, renderLastMessage, searchThreads, type Thread, toThreads } from "./threads";

interface Props {
  texts: SupportText[];
  search: string;
  /** The number of the open thread, which stays in the list when it has been read. */
  selected: string | null;
}

/** The conversations: the unread or the read ones, or all that a search finds. */
export const ThreadList = memo(function ThreadList({ texts, search, selected }: Props) {
  // Kept while a search runs, although the search ignores it, so clearing the search brings back
  // the same tab.
  const [unreadOnly, setUnreadOnly] = useState(true);
  const threads = useMemo(() => toThreads(texts), [texts]);
  // Without a search, a thread passes when "has unread texts" equals the tab. With 2 unread, 2 > 0
  // is true, so it shows under Unread and not under Read. The open thread passes under both tabs,
  // or it would vanish from Unread once it has been read.
  const shown = useMemo(
    () =>
      search
        ? searchThreads(threads, search)
        : threads.filter((thread) => thread.ID === selected || countUnread(thread) > 0 === unreadOnly),
    [threads, search, selected, unreadOnly],
  );
  // During a search neither the toggle nor a reset is offered, as the tab has no effect on the
  // result then.
  return (
    <Sidebar<Thread>
      sliceName="messaging"
      data={shown}
      question={search || unreadOnly}
      ignoreReset
      onReset={search ? undefined : () => setUnreadOnly(!unreadOnly)}
      toggle={
        search ? null : <SideToggle choices={TABS} value={unreadOnly} onPress={() => setUnreadOnly(!unreadOnly)} />
      }
      renderItem={(thread, color, _, isSelected) => (
        <ThreadRow {...summarize(thread)} color={color} isSelected={isSelected} />
      )}
      onClickSoft={({ ID }) => void markThreadRead(ID).catch(ignore)} // it then stays unread, as its badge shows
    />
  );
});

const TABS: [unreadOnly: boolean, label: string][] = [
  [true, "Unread"],
  [false, "Read"],
];

/**
 * Plain values instead of the thread itself: toThreads builds new objects whenever the texts
 * change, and a memoized row handed those would redraw each time. The `!` marks hold because a
 * thread is created with its first text. The name is the one on the oldest text, or the formatted
 * number when that is empty.
 */
const summarize = (thread: Thread) => ({
  name: thread.data[0]!.NAME || getFormattedPhone(thread.ID),
  time: renderLastMessage(thread.DATE_LAST_SENT),
  last: withoutControls(thread.data.at(-1)!.CONTENT ?? ""),
  unread: countUnread(thread),
});

type RowProps = ReturnType<typeof summarize> & { color: string; isSelected: boolean };

/** A new text redraws its own row only. */
const ThreadRow = memo(function ThreadRow({ name, time, last, unread, color, isSelected }: RowProps) {
  // The badge is tested with `unread > 0`, since a bare 0 would be rendered as text outside a text
  // element.
  return (
    <>
      <View style={styles.line}>
        <TaveText numberOfLines={1} style={[styles.name, styles.fill, { color }]}>
          {name}
        </TaveText>
        <TaveText style={[styles.time, { color }]}>{time}</TaveText>
      </View>
      <View style={styles.line}>
        <TaveText numberOfLines={1} style={[styles.last, styles.fill, { color }]}>
          {last}
        </TaveText>
        {unread > 0 && (
          <TaveText aria-label={`${unread} unread`} style={[styles.badge, isSelected && styles.lightBadge]}>
            {unread}
          </TaveText>
        )}
      </View>
    </>
  );
});

/**
 * Minimum width and line height are both 24 and the radius is half of that, so a badge with one
 * digit is round and grows sideways for longer numbers.
 */
const styles = StyleSheet.create({
  line: { minHeight: 26, flexDirection: "row", alignItems: "center", gap: SPACE.M },
  fill: { flex: 1 },
  name: { fontSize: 18 },
  time: { fontSize: 14, fontWeight: "400" },
  last: { fontSize: 16, fontWeight: "400" },
  badge: {
    minWidth: 24,
    overflow: "hidden",
    paddingHorizontal: 6,
    borderRadius: 12,
    fontSize: 14,
    lineHeight: 24,
    textAlign: "center",
    color: WHITE,
    backgroundColor: COLORS.ACCENT,
  },
  lightBadge: { color: COLORS.ACCENT, backgroundColor: WHITE },
});
