import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { TicketModal } from "@/orders/ticketView/TicketModal";
import type { PatronAddons } from "@/records/customers";
import type { TicketRecord } from "@/records/tickets";
import { FullModal } from "@/ui/dialogs/FullModal";
import { SPACE } from "@/ui/sizes";
import { dayjs } from "@/values/dates";
import { CardStrip } from "./CardStrip";

/** A patron's past orders, each of which opens in the ticket view. */
export class PatronQuickPopupModal extends Component<object, { tickets: TicketRecord[] }> {
  private readonly modal = createRef<FullModal>();
  private readonly view = createRef<ComponentRef<typeof TicketModal>>();

  override state = { tickets: [] as TicketRecord[] };

  open = ({ tickets }: PatronAddons) => {
    this.setState({ tickets: tickets ?? [] });
    this.modal.current?.open();
  };

  override render() {
    return (
      <FullModal ref={this.modal} title="Patron Quick Add" height={300} hideButton>
        {() => (
          <View style={styles.content}>
            <CardStrip
              heading="Past Orders"
              items={this.state.tickets}
              linesOf={describe}
              onPress={(ticket) => this.view.current?.open(ticket)}
            />
            <TicketModal ref={this.view} />
          </View>
        )}
      </FullModal>
    );
  }
}

const platforms: Record<string, string> = {
  MOBILE: "Mobile",
  THIRD: "Third Party",
  POS: "Point of Sale",
  KIOSK: "Kiosk",
  WEB: "Web",
};

const describe = ({ PLATFORM, TICKET_TYPE_NAME, DATE_SCHEDULED, DATE_CREATED, ITEMS }: TicketRecord) => [
  `${platforms[PLATFORM] ?? ""} - ${TICKET_TYPE_NAME ?? ""}`,
  dayjs(DATE_SCHEDULED || DATE_CREATED).format("hh:mma M/D/YY"),
  ITEMS.filter(({ TYPE }) => TYPE === "PRODUCT")
    .map(({ NAME }) => NAME)
    .join(", "),
];

const styles = StyleSheet.create({ content: { paddingHorizontal: SPACE.XXL * 1.5 } });
