// What time does to the counts: rules run, and stock expires.
import { DAY, type Time } from "@/records/common";
import { STOCK_LOG_TYPES, STOCK_RULE_TYPES } from "@/records/stock";
import type { Tell } from "../counter/cardReader";
import type { News } from "../events";
import { accounts } from "../seed/accounts";
import type { Office } from "./office";
import { type StockRule, setCount } from "./stock";

/** Does what has come due, once, and gives what the devices have to hear. */
export function passTime(office: Office, now = Date.now()): News[] {
  const news: News[] = [];
  const tell: Tell = (name, payload) => {
    for (const { ID: location } of accounts[0]!.LOCATIONS) news.push({ name, payload, location, device: 0 });
  };
  for (const batch of office.stockBatches.filter(({ IS_DUE, DATE_EXPIRED }) => !IS_DUE && DATE_EXPIRED <= now)) {
    tell("STOCK_EXPIRED", office.stockBatches.put({ ...batch, IS_DUE: true }));
  }
  const due = office.stockRules.filter((rule) => lastTime(rule, now) > rule.DATE_CHECKED);
  for (const rule of due.sort((a, b) => lastTime(a, now) - lastTime(b, now))) {
    office.stockRules.put({ ...rule, DATE_CHECKED: now });
    const product = office.products.find(({ INVENTORY_ID }) => INVENTORY_ID === rule.INVENTORY_ID);
    if (product?.INVENTORY == null) continue;
    const count = rule.QUANTITY + (rule.TYPE === STOCK_RULE_TYPES.ADD ? product.INVENTORY : 0);
    setCount(office, tell, product, Math.max(count, 0), STOCK_LOG_TYPES.RULE, now);
  }
  return news;
}

/** `OFFSET` holds the café's time zone: it counts from the midnight in UTC of the café's date. */
function lastTime({ DAYS, OFFSET }: StockRule, now: Time): Time {
  const latest = Math.floor((now - OFFSET) / DAY) * DAY;
  const week = Array.from({ length: 7 }, (_, back) => latest - back * DAY);
  return week.find((midnight) => DAYS.includes((new Date(midnight).getUTCDay() + 6) % 7))! + OFFSET;
}
