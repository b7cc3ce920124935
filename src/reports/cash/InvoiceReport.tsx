import { Component } from "react";
import { fetchInvoiceFilters } from "@/backoffice/reports";
import type { Contact, Invoice, Invoices } from "@/records/reports";
import { capitalizeFirst } from "@/values/text";
import { dateTime, deduction, money, plain, showing } from "../frame/cells";
import { type Choice, choicesLoader, chooseMany, idsOf } from "../frame/choices";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

type State = Record<"availableStatuses" | "availableContacts" | "statuses" | "contacts", Choice[]>;

export class InvoiceReport extends Component<PageProps, State> {
  override state: State = { availableStatuses: [], availableContacts: [], statuses: [], contacts: [] };

  private readonly loadChoices = choicesLoader(() => this.preloadData());

  override componentDidMount() {
    this.loadChoices();
  }

  async preloadData() {
    const offer = await fetchInvoiceFilters();
    const statuses = (offer.statuses ?? []).map(({ STATUS }) => ({ id: STATUS, label: capitalizeFirst(STATUS) }));
    const contacts = (offer.contacts ?? []).map((contact) => ({ id: contact.ID, label: fullName(contact) }));
    this.setState({ availableStatuses: statuses, availableContacts: contacts, statuses, contacts });
  }

  readonly formatRequest = () => ({
    SELECTED_STATUSES_ARRAY: idsOf(this.state.statuses),
    SELECTED_CONTACTS_ARRAY: idsOf(this.state.contacts),
  });

  getFilters() {
    const { availableStatuses, availableContacts, statuses, contacts } = this.state;
    return [
      chooseMany({ label: "Statuses", offered: availableStatuses }, statuses, (statuses) =>
        this.setState({ statuses }),
      ),
      chooseMany({ label: "Contacts", offered: availableContacts }, contacts, (contacts) =>
        this.setState({ contacts }),
      ),
    ];
  }

  override render() {
    return (
      <ReportPage<Invoices>
        {...this.props}
        title="Invoices"
        url="report/invoicing"
        isLocationSelection
        filters={this.getFilters()}
        formatRequest={this.formatRequest}
        onReportGenerated={this.loadChoices}
        formatData={({ invoices, totals }) => [...(invoices ?? []), { ...totals, FIRST_NAME: "Total" }]}
        formatColumns={() => COLUMNS}
      />
    );
  }
}

const fullName = ({ FIRST_NAME, LAST_NAME }: Omit<Contact, "ID">) => [FIRST_NAME, LAST_NAME].filter(Boolean).join(" ");

const COLUMNS = [
  showing(plain("Invoice", "INVOICE_NUMBER"), ({ INVOICE_NUMBER }: Invoice) =>
    INVOICE_NUMBER ? `#${INVOICE_NUMBER}` : "",
  ),
  showing(plain("Name", "FULL_NAME", 200), fullName),
  plain("Location", "LOCATION_NAME"),
  dateTime("Date Paid", "PAID_DATE", 250),
  money("Taxable Sales", "TAXABLE_SALES"),
  money("Nontaxable Sales", "UNTAXABLE_SALES"),
  deduction("Discounts", "AMOUNT_DISCOUNT"),
  money("Net Sales", "NET_SALES"),
  money("Tips", "AMOUNT_TIP"),
  money("Service Fees", "AMOUNT_FEES"),
  money("Taxes", "AMOUNT_TAX"),
  deduction("Refunds", "REFUNDS"),
  deduction("Processing Fees", "AMOUNT_PROCESSING"),
  money("Total", "TOTAL"),
];
