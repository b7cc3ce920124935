import { Header } from "./Header";
import { Report, type ReportProps } from "./Report";

/** The one shape of every report's page. */
export const ReportPage = <Reply,>({ title, ...frame }: ReportProps<Reply> & { title: string }) => (
  <>
    <Header label={title} onClose={() => frame.actions.updateReportingSelected(null)} />
    <Report {...frame} />
  </>
);
