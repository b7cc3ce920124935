import { type ComponentRef, type ReactNode, useMemo, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { getObjectImage } from "@/backoffice/images";
import { logBreadcrumb } from "@/backoffice/log";
import { Picture } from "@/platform/Picture";
import { fetchEmployeeDiscount } from "@/pricing/employeeDiscount";
import { DISCOUNT_TYPES, type MenuDiscount } from "@/records/menu";
import { addTicketDiscount } from "@/store/actions/cart/ticketDiscounts";
import type { Dispatch, RootState } from "@/store/reducer";
import { COLORS } from "@/ui/colors";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { Center } from "@/ui/layout/Center";
import { List } from "@/ui/lists/List";
import { TileWidth } from "@/ui/lists/TileGrid";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { ProductCard } from "../products/ProductCard";
import { useColumns } from "../products/useColumns";
import CustomDiscountModal from "./CustomDiscountModal";
import CustomFeeModal from "./CustomFeeModal";
import { DiscountPin } from "./DiscountPin";

/** A typed amount, or a discount of the menu. */
type Tile = { ID: number; NAME: string; icon: string } | MenuDiscount;

const CUSTOM_PERCENT = { ID: -1, NAME: "Custom %", icon: "percent" };
const CUSTOM_DOLLARS = { ID: -2, NAME: "Custom $", icon: "dollar-sign" };

/** Who taps a discount twice within this means it once: half of a half would be left to pay. */
const PAUSE_MS = 1000;

/** What can be taken off the whole cart and put on it, below the rest of its page. */
export default function DiscountTiles({ header }: { header?: ReactNode }) {
  const dispatch = useDispatch<Dispatch>();
  const discounts = useSelector(({ menu }: RootState) => menu.discounts);
  const tiles = useMemo<Tile[]>(() => [CUSTOM_PERCENT, CUSTOM_DOLLARS, ...discounts.filter(isOffered)], [discounts]);
  const pin = useRef<DiscountPin>(null);
  const modal = useRef<ComponentRef<typeof CustomDiscountModal>>(null);
  const fee = useRef<ComponentRef<typeof CustomFeeModal>>(null);

  const last = useRef({ ID: 0, time: 0 });

  const give = (tile: Tile) =>
    pin.current?.ask((employeeId) => {
      if ("icon" in tile) return modal.current?.open(tile === CUSTOM_PERCENT, null, employeeId);
      const time = Date.now();
      const isDouble = last.current.ID === tile.ID && time - last.current.time < PAUSE_MS;
      last.current = { ID: tile.ID, time };
      if (isDouble) return;
      logBreadcrumb("TICKET_DISCOUNT_ADDED", tile);
      dispatch(addTicketDiscount(fetchEmployeeDiscount(tile, employeeId))).catch(tellNotSent);
    });

  const columns = useColumns(4);
  const [width, setWidth] = useState(0);
  return (
    <TileWidth value={width && (width - GAP) / columns - GAP}>
      <DiscountPin ref={pin} />
      <CustomDiscountModal ref={modal} />
      <CustomFeeModal ref={fee} />
      <List
        key={columns}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        data={tiles}
        numColumns={columns}
        keyExtractor={({ ID }) => String(ID)}
        renderItem={({ item }) => <TileCard tile={item} onPress={() => give(item)} />}
        ListHeaderComponent={
          <>
            {header}
            <Heading>Discounts</Heading>
          </>
        }
        ListFooterComponent={<Fees columns={columns} onPress={(isPercent) => fee.current?.open(isPercent)} />}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.page}
      />
    </TileWidth>
  );
}

/** Off the whole cart, and not archived. The flags may be text. */
const isOffered = ({ TYPE, ARCHIVED, PRODUCT }: MenuDiscount) =>
  ORDER_TYPES.includes(Number(TYPE)) && Number(ARCHIVED) !== 1 && Number(PRODUCT) !== 1;

const ORDER_TYPES: number[] = [DISCOUNT_TYPES.ORDER_AMOUNT, DISCOUNT_TYPES.ORDER_PERCENT];

const Fees = ({ columns, onPress }: { columns: number; onPress: (isPercent: boolean) => void }) => (
  <>
    <Heading>Fees</Heading>
    <View style={styles.row}>
      {[CUSTOM_PERCENT, CUSTOM_DOLLARS].map((tile) => (
        <View key={tile.ID} style={{ width: `${100 / columns}%` }}>
          <TileCard tile={tile} onPress={() => onPress(tile === CUSTOM_PERCENT)} />
        </View>
      ))}
    </View>
  </>
);

const Heading = ({ children }: { children: string }) => (
  <MarlText dm role="heading" style={styles.heading}>
    {children}
  </MarlText>
);

const TileCard = ({ tile, onPress }: { tile: Tile; onPress: () => void }) => (
  <View style={styles.cell}>
    <ProductCard
      product={{ NAME: tile.NAME }}
      onPress={onPress}
      icon={
        <Center height={PICTURE_HEIGHT}>
          {"icon" in tile ? (
            <Icon name={tile.icon} size={48} color={COLORS.ACCENT} />
          ) : (
            <Picture uri={getObjectImage(tile, "LOGO", "appicon.png")} width="100%" height={PICTURE_HEIGHT} />
          )}
        </Center>
      }
    />
  </View>
);

const PICTURE_HEIGHT = 110;
const GAP = SPACE.M;

const styles = StyleSheet.create({
  page: { padding: GAP / 2, paddingTop: 0 },
  heading: { margin: GAP / 2, marginTop: GAP, fontSize: 18, color: COLORS.TEXT_DARK_GRAY },
  row: { flexDirection: "row" },
  cell: { flex: 1, padding: GAP / 2 },
});
