// The figures, boxes and lists of a patron's profile.

import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Nothing, Section } from "@/orders/ticketView/Section";
import type { Address, GiftCardRecord, PatronOrder, PatronRedemption, PatronSavedCard } from "@/records/customers";
import { REDEEM_RULE_TYPES } from "@/records/menu";
import { COLORS, WHITE } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { ColumnHeads, ColumnRow } from "@/ui/table/Columns";
import { DottedRow } from "@/ui/text/DottedRow";
import { getCardImage } from "@/ui/text/getCardImage";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs, shownMoment } from "@/values/dates";
import { toDollars } from "@/values/money";
import { capitalize } from "@/values/text";
import { RowLink } from "../cardParts";
import { showCardDate } from "../giftCards/cardLists";
import { GiftCardPicture } from "../giftCards/GiftCardPicture";

export const Figure = ({ icon, label, value }: { icon: string; label: string; value: string | number }) => (
  <View style={styles.figure}>
    <Icon name={icon} solid size={24} color={WHITE} />
    <TaveText numberOfLines={1} style={styles.value}>
      {value}
    </TaveText>
    <TaveText style={styles.label}>{label}</TaveText>
  </View>
);

interface BoxProps {
  title: string;
  link?: { text: string; onPress: () => void } | null;
  /** Stands in the place of the children. */
  empty?: string | null;
  children: ReactNode;
}

export const ProfileBox = ({ title, link, empty, children }: BoxProps) => (
  <Section title={title} action={{ buttonLabel: link?.text, onPress: link?.onPress }}>
    <View style={styles.body}>{empty ? <Nothing>{empty}</Nothing> : children}</View>
  </Section>
);

export const SavedCards = ({ cards }: { cards: PatronSavedCard[] }) =>
  cards.map(({ ID, BRAND, LAST_FOUR }) => (
    <View key={ID} style={[styles.row, styles.entry]}>
      <View style={styles.brand}>{getCardImage(BRAND)}</View>
      <TaveText style={[styles.text, styles.fill]}>{`**** **** **** ${LAST_FOUR ?? "????"}`}</TaveText>
      <TaveText style={styles.text}>{capitalize(BRAND)}</TaveText>
    </View>
  ));

export const Gifts = ({ cards }: { cards: GiftCardRecord[] }) =>
  cards.map(({ ID, LOGO, PAN_ID, DATE_CREATED, BALANCE }) => (
    <View key={ID} style={[styles.row, styles.wrapping, styles.entry]}>
      <GiftCardPicture logo={LOGO} width={144} />
      <View style={styles.details}>
        <TaveText style={styles.caption}>Card details:</TaveText>
        <DottedRow textStyle={styles.small} label="Card Number" value={PAN_ID || "-"} />
        <DottedRow textStyle={styles.small} label="Created" value={showCardDate(DATE_CREATED)} />
        <DottedRow textStyle={styles.small} label="Current Balance" value={toDollars(BALANCE, true)} />
      </View>
    </View>
  ));

export const Addresses = ({ addresses }: { addresses: Address[] }) =>
  addresses.map(({ LINE_ONE, LINE_TWO, CITY, STATE, ZIPCODE }, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the list only grows, and a new address has no id yet
    <View key={place} style={styles.entry}>
      <DottedRow label={CITY} value={LINE_TWO ? `${LINE_ONE} ${LINE_TWO}` : LINE_ONE} />
      <TaveText style={[styles.small, styles.right]}>{`${CITY} ${STATE}, ${ZIPCODE}`}</TaveText>
    </View>
  ));

interface OrdersProps {
  orders: PatronOrder[];
  /** Upright, five columns would break every amount in two. */
  landscape: boolean;
  onView: (order: PatronOrder) => void;
}

export const Orders = ({ orders, landscape, onView }: OrdersProps) => (
  <>
    <ColumnHeads cells={["Date", "Order total", ...(landscape ? ["Platform", "Location"] : []), "Action"]} />
    {orders.map((order) => (
      <ColumnRow
        key={order.ID}
        cells={[
          shownMoment(order.DATE_SCHEDULED ?? order.DATE_SENT),
          toDollars(order.TOTAL, true),
          ...(landscape ? [order.PLATFORM, order.LOCATION_NAME] : []),
          <RowLink key="view">View Transaction</RowLink>,
        ]}
        onPress={() => onView(order)}
      />
    ))}
  </>
);

export const Rewards = ({ rewards }: { rewards: PatronRedemption[] }) =>
  rewards.map(({ ID, PRODUCT_NAME, ADV_RULE_TYPE, PRICE, LOCATION_NAME, DATE_REDEEMED }) => (
    <View key={ID} style={styles.entry}>
      <DottedRow
        label={PRODUCT_NAME ?? (ADV_RULE_TYPE === REDEEM_RULE_TYPES.TICKET ? "Order Discount" : "")}
        value={toDollars(PRICE, true)}
      />
      <View style={styles.between}>
        <TaveText style={styles.small}>{LOCATION_NAME}</TaveText>
        <TaveText style={styles.small}>{dayjs(DATE_REDEEMED).format("h:mma MM/DD/YY")}</TaveText>
      </View>
    </View>
  ));

const styles = StyleSheet.create({
  figure: {
    flexGrow: 1,
    flexBasis: 150, // for a total in the thousands
    alignItems: "flex-start",
    padding: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: COLORS.ACCENT,
  },
  value: { marginTop: SPACE.M, fontSize: 26, color: WHITE },
  label: { fontSize: 16, fontWeight: "400", color: WHITE },
  body: { marginTop: SPACE.S },
  between: { flexDirection: "row", alignItems: "center", justifyContent: "space-between" },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L },
  wrapping: { flexWrap: "wrap" },
  details: { flexGrow: 1, flexShrink: 1, flexBasis: 240 },
  entry: { paddingVertical: SPACE.S },
  fill: { flex: 1 },
  right: { textAlign: "right" },
  brand: { width: 50 },
  caption: { fontSize: 16 },
  text: { fontSize: 18, fontWeight: "400" },
  small: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
