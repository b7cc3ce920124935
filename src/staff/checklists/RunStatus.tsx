import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import { type ChecklistInstance, dueTime } from "@/records/checklists";
import { MINUTE, type Time } from "@/records/common";
import { COLORS, ERROR } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { startOfBusinessDay } from "@/values/businessDay";
import { dayjs } from "@/values/dates";

export const formatTime = (time: Time | null, format = "h:mma ddd MMM Do"): string =>
  time == null ? "" : dayjs(time).format(format);

/** How a run stands with its times. Red: late. */
export function RunStatus({ run }: { run: ChecklistInstance }) {
  const { DATE_START, DATE_END, DATE_END_BY } = run;
  const now = officeTime();
  if (DATE_END != null) {
    return (
      <Line>
        {DATE_START != null && <Mark icon="play" text={formatTime(DATE_START)} />}
        <Mark icon="check" text={formatTime(DATE_END)} isLate={DATE_END_BY != null && DATE_END_BY < DATE_END} />
      </Line>
    );
  }
  const only = (mark: MarkProps) => (
    <Line>
      <Mark {...mark} />
    </Line>
  );
  if (dueTime(run) <= startOfBusinessDay(now)) return only({ text: DATE_START ? "Was Uncompleted" : "Was Missed" });
  if (DATE_START == null) return <PlannedTimes run={run} />;
  if (DATE_END_BY == null) return only({ text: `${formatSpan(now - DATE_START)} since starting`, isLate: true });
  const isLate = now > DATE_END_BY;
  return only({
    icon: "hourglass-half",
    text: `${formatSpan(now - DATE_END_BY)} ${isLate ? "overdue" : "remaining"}`,
    isLate,
  });
}

/** When it is to be begun, and to be done. */
export const PlannedTimes = ({
  run: { DATE_START_BY, DATE_END_BY },
  format,
}: {
  run: ChecklistInstance;
  format?: string;
}) => (
  <Line>
    {DATE_START_BY != null && (
      <Mark icon="play" text={formatTime(DATE_START_BY, format)} isLate={officeTime() > DATE_START_BY} />
    )}
    {DATE_END_BY != null && <Mark icon="clock" text={formatTime(DATE_END_BY, format)} />}
  </Line>
);

/** "2 hours, 5 minutes". */
function formatSpan(span: number): string {
  const all = Math.floor(Math.abs(span) / MINUTE);
  const [hours, minutes] = [Math.floor(all / 60), all % 60];
  const count = (number: number, unit: string) => `${number} ${unit}${number === 1 ? "" : "s"}`;
  return [hours > 0 && count(hours, "hour"), (minutes > 0 || !hours) && count(minutes, "minute")]
    .filter(Boolean)
    .join(", ");
}

const Line = ({ children }: { children: ReactNode }) => <View style={styles.line}>{children}</View>;

interface MarkProps {
  icon?: string;
  text: string;
  isLate?: boolean;
}

function Mark({ icon, text, isLate }: MarkProps) {
  const color = isLate ? ERROR : COLORS.TEXT_DARK_GRAY;
  return (
    <View style={styles.mark}>
      {icon ? <Icon name={icon} solid size={14} color={color} /> : null}
      <TaveText style={[styles.text, { color }]}>{text}</TaveText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row", flexWrap: "wrap", justifyContent: "center", columnGap: SPACE.XL },
  mark: { flexDirection: "row", alignItems: "center", gap: SPACE.S },
  text: { fontSize: 18, fontWeight: "500" },
});
