import { Component, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { fetchReport } from "@/backoffice/reports";
import type { ReportRequest } from "@/records/reports";
import { PillBar } from "@/ui/buttons/PillBar";
import { ACCENT_COLOR, LINE_WHITE } from "@/ui/colors";
import { showLocationsFilterModal } from "@/ui/dialogs/showLocationsFilterModal";
import { Center } from "@/ui/layout/Center";
import { Container } from "@/ui/layout/Container";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Table, type TableColumn, type TableProps } from "@/ui/table/Table";
import type { Choice, Filter } from "./choices";
import { Filters } from "./Filters";
import { Notice } from "./Notice";
import type { PageProps } from "./page";
import { getTimeLabel } from "./timeLabels";
import { askForRange } from "./timeRange";

export interface ReportProps<Reply> extends PageProps {
  url: string;
  /** The request's own fields, beside the range and the locations. */
  formatRequest?: () => object;
  /** Runs again with every change of tab, so it leaves the reply as it is. An empty reply has no rows. */
  formatData: (reply: Reply, tab: string | null) => object[];
  formatColumns: (reply: Reply | null, tab: string | null) => TableColumn[];
  /** Where the table differs from one with a footer, and with its header and first column in place. */
  tableProps?: Partial<TableProps>;
  filters?: Filter[];
  tabs?: Choice<string>[];
  isLocationSelection?: boolean;
  /** Has to succeed once before the report is asked for. */
  onPreload?: () => Promise<unknown>;
  /** Is waited for after every reply, before its rows are made. */
  onReportGenerated?: (request: ReportRequest, reply: Reply | null) => Promise<unknown>;
  /** Stands above the table. */
  children?: (reply: Reply) => ReactNode;
}

interface Shown<Reply> {
  rawData: Reply | null;
  data: object[];
  columns: TableColumn[];
}

interface State<Reply> {
  isLoading: boolean;
  tab: string | null;
  /** None after a failure: no old figures stand under a new range. */
  shown: Shown<Reply> | null;
}

/** Asks for one report, over the range and the locations that all reports share, and shows it as a table. */
export class Report<Reply> extends Component<ReportProps<Reply>, State<Reply>> {
  private isPrepared = false;
  private isAsking = false;
  private hasEnded = false;

  override state: State<Reply> = { isLoading: true, tab: this.props.tabs?.[0]?.id ?? null, shown: null };

  override componentDidMount() {
    this.hasEnded = false;
    this.loadReportData();
  }

  override componentWillUnmount() {
    this.hasEnded = true;
  }

  readonly loadReportData = async () => {
    if (this.isAsking) return;
    this.isAsking = true;
    this.setState({ isLoading: true, shown: null });
    const shown = await this.load().catch(() => null);
    this.isAsking = false;
    this.setState({ isLoading: false, shown });
  };

  private async load() {
    if (!this.isPrepared) await this.props.onPreload?.();
    this.isPrepared = true;
    if (this.hasEnded) return null;
    const request = this.getRequest();
    const reply = await fetchReport<Reply>(this.props.url, request);
    if (this.hasEnded) return null;
    await this.props.onReportGenerated?.(request, reply);
    return this.format(reply, this.state.tab);
  }

  private getRequest(): ReportRequest {
    const { reporting, formatRequest, isLocationSelection } = this.props;
    return {
      START_EPOCH: reporting.start,
      END_EPOCH: reporting.end,
      ...formatRequest?.(),
      ...(isLocationSelection && { LOCATION_ID_ARRAY: reporting.locations.map(({ ID }) => ID) }),
    };
  }

  private format(rawData: Reply | null, tab: string | null): Shown<Reply> {
    const { formatData, formatColumns } = this.props;
    return { rawData, data: rawData ? formatData(rawData, tab) : [], columns: formatColumns(rawData, tab) };
  }

  private readonly chooseTab = (tab: string | null) =>
    this.setState(({ shown }) => ({ tab, shown: shown && this.format(shown.rawData, tab) }));

  readonly onSelectTimeRange = async () => {
    const { reporting, actions } = this.props;
    const range = await askForRange({ start: reporting.start, end: reporting.end });
    if (range) actions.updateReporting({ start: range.start, end: range.end });
  };

  /** One location always stays chosen. */
  private readonly onSelectLocations = async () => {
    const chosen = await showLocationsFilterModal(this.props.reporting.locations);
    if (chosen.length && !this.hasEnded) this.props.actions.updateReportingLocations(chosen);
  };

  getFilters(): Filter[] {
    const { reporting, isLocationSelection, filters = [] } = this.props;
    const { locations } = reporting;
    const where = locations.length > 1 ? `${locations.length} locations` : (locations[0]?.NAME ?? "");
    return [
      { label: "Time Range", value: getTimeLabel(reporting), onTouch: this.onSelectTimeRange },
      ...(isLocationSelection ? [{ label: "Locations", value: where, onTouch: this.onSelectLocations }] : []),
      ...filters,
    ];
  }

  override render() {
    const { isLoading, shown } = this.state;
    if (isLoading) {
      return (
        <Center flex>
          <Spinner size={64} color={ACCENT_COLOR} />
        </Center>
      );
    }
    const filters = <Filters filters={this.getFilters()} onGenerate={this.loadReportData} />;
    return (
      <Container flex px={SPACE.L} pb={SPACE.L}>
        {shown ? (
          this.renderTable(shown, filters)
        ) : (
          <>
            {filters}
            <Notice title="The report could not be loaded" text="Check the connection, and generate it again." />
          </>
        )}
      </Container>
    );
  }

  private renderTable({ rawData, data, columns }: Shown<Reply>, filters: ReactNode) {
    const { tableProps, tabs, children } = this.props;
    const props = { isFixedHeader: true, isFooterIncluded: true, isFixedColumnHeader: true, ...tableProps };
    const top = (
      <Container>
        {filters}
        {rawData ? children?.(rawData) : null}
        {tabs ? (
          <Container mb={SPACE.L} pb={SPACE.M} borderBottom={1} borderColor={LINE_WHITE}>
            <PillBar<string | null> data={tabs} value={this.state.tab} onChange={this.chooseTab} />
          </Container>
        ) : null}
      </Container>
    );
    const table = (
      <Table {...props} data={data} columns={columns}>
        {top}
      </Table>
    );
    if (data.length > 0) return table;
    return (
      <>
        <View style={styles.short}>{table}</View>
        <Notice title="Nothing to show" text="There was nothing in this time range." />
      </>
    );
  }
}

/** As high as its table, so that what follows stands right below it. */
const styles = StyleSheet.create({ short: { flexShrink: 1 } });
