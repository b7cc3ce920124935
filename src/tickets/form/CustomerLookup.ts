import { type Contact, fetchPatronAddons, findOrderCustomer } from "@/backoffice/orderCustomers";
import type { FavoriteItem, OrderCustomer, Patron } from "@/records/customers";
import { ignore } from "@/values/ignore";
import { type OrderValues, readEmail, readPhone } from "./orderValues";

export interface Customer extends OrderCustomer {
  patronItems: FavoriteItem[];
}

export const NOBODY: Customer = { account: null, patron: null, addresses: [], billings: [], patronItems: [] };

type Field = "phone" | "email";

interface Form {
  /** As they are now; null once the form is closed. */
  values: () => Pick<OrderValues, Field> | null;
  show: (customer: Customer) => void;
  /** A patron was found by what the cashier has typed. */
  welcome: (customer: Customer, isAnother: boolean) => void;
  /** What the patron was found by has been corrected: it isn't their order. */
  leave: () => void;
}

/** Who the phone or e-mail of one opening of the form belongs to. An answer counts while its field holds that text. */
export class CustomerLookup {
  /** The latest of each field. Its answer is null when it has failed. */
  private readonly asked: { [Name in Field]?: { text: string; answer: Promise<Customer | null> } } = {};
  /** By which the customer on show was found. */
  private shown: { field: Field; text: string } | null = null;
  /** The patron whose order it is so far. A saved order is its patron's until another one is found, whatever is typed. */
  private guest: { field?: Field; text?: string; patron: number } | null = null;

  constructor(private readonly form: Form) {}

  readonly fetchAccountPhone = () => this.lookUp("phone");
  readonly fetchAccountEmail = () => this.lookUp("email");

  /** For a ticket that has a phone: only says whose it is, and leaves the form as it is. */
  async syncAccount(PHONE: string): Promise<Customer> {
    const text = this.textOf("phone");
    const found = await findOrderCustomer({ PHONE }).catch(ignore);
    if (!(found?.account || found?.patron) || text === null || this.textOf("phone") !== text || this.shown)
      return NOBODY;
    this.shown = { field: "phone", text };
    if (found.patron) this.guest = { patron: found.patron.ID };
    const customer = { ...NOBODY, ...found, billings: [] };
    this.form.show(customer);
    return customer;
  }

  /** Whether the back office has said, of all that is typed, that it is no patron's. */
  async isNew(): Promise<boolean> {
    return (await this.askOfAll()).every((customer) => customer && !customer.patron);
  }

  /** Whose it is. */
  async findPatron(): Promise<Patron | null> {
    return (await this.askOfAll()).find((customer) => customer?.patron)?.patron ?? null;
  }

  /** Waits for what is under way. */
  private askOfAll(): Promise<(Customer | null)[]> {
    const answers = (["phone", "email"] as const).flatMap((field) => {
      const text = this.textOf(field);
      const contact = contactOf(field, text);
      if (!contact) return [];
      return this.asked[field]?.text === text ? this.asked[field].answer : load(contact);
    });
    return Promise.all(answers);
  }

  private async lookUp(field: Field): Promise<void> {
    const text = this.textOf(field);
    const contact = contactOf(field, text);
    if (this.shown?.field === field && this.shown.text !== text) this.show(null, NOBODY);
    if (this.guest?.field === field && this.guest.text !== text) {
      this.guest = null;
      this.form.leave();
    }
    // Leaving the field once more asks nothing, and takes no name back that was typed since.
    if (text === null || !contact || (this.asked[field]?.text === text && this.shown?.field === field)) return;
    const lookup = { text, answer: load(contact) };
    this.asked[field] = lookup;
    const customer = await lookup.answer;
    if (this.asked[field] !== lookup || this.textOf(field) !== text) return;
    this.show(customer?.patron ? { field, text } : null, customer ?? NOBODY);
    if (!customer?.patron) return;
    const patron = customer.patron.ID;
    const isAnother = this.guest !== null && this.guest.patron !== patron;
    this.guest = { field, text, patron };
    this.form.welcome(customer, isAnother);
  }

  private show(by: CustomerLookup["shown"], customer: Customer) {
    this.shown = by;
    this.form.show(customer);
  }

  private textOf(field: Field): string | null {
    return this.form.values()?.[field] ?? null;
  }
}

function contactOf(field: Field, text: string | null): Contact | null {
  const value = (field === "phone" ? readPhone : readEmail)(text ?? "");
  return value ? (field === "phone" ? { PHONE: value } : { EMAIL: value }) : null;
}

async function load(contact: Contact): Promise<Customer | null> {
  try {
    const { account = null, patron = null, addresses, billings } = (await findOrderCustomer(contact)) ?? {};
    const patronItems = patron ? (await fetchPatronAddons(patron)).items : [];
    return { account, patron, addresses: addresses ?? [], billings: billings ?? [], patronItems: patronItems ?? [] };
  } catch {
    return null;
  }
}
