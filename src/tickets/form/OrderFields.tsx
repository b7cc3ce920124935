import type { FormikProps } from "formik";
import { useDeferredValue } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import { officeTime } from "@/backoffice/officeTime";
import { ZoneMap } from "@/delivery/zones/ZoneMap";
import { DeliveryFields } from "@/orders/address/DeliveryFields";
import type { PickedAddress } from "@/orders/address/StreetField";
import { MINUTE } from "@/records/common";
import type { OrderType } from "@/records/menu";
import { locationSetting } from "@/records/settings";
import { TaxFreeIcon } from "@/register/products/ProductCard";
import type { RootState } from "@/store/reducer";
import { TextLink } from "@/ui/buttons/TextLink";
import { WHITE } from "@/ui/colors";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalText } from "@/ui/fields/ModalText";
import { ModalDatePicker } from "@/ui/pickers/ModalDatePicker";
import { SPACE } from "@/ui/sizes";
import { dayjs } from "@/values/dates";
import { type OrderValues, offeredTypes } from "./orderValues";
import { Watching } from "./Watching";

interface Props {
  options: FormikProps<OrderValues>;
}

/** When an order is wanted, and when it will be ready or at the door. */
export function OrderTime({ options, isDelivery }: Props & { isDelivery: boolean }) {
  const { date } = options.values;
  const minutes = useSelector(({ shop }: RootState) =>
    locationSetting(shop.settings, isDelivery ? "DELIVERY_ESTIMATE" : "ORDER_ESTIMATE"),
  );
  const estimate = dayjs((date ?? officeTime()) + (Number.parseInt(minutes, 10) || 0) * MINUTE).format("hh:mma");
  return (
    <View style={styles.row}>
      <ModalDatePicker
        flex
        options={options}
        name="date"
        time="datetime"
        label="Order Time"
        title="Order Time"
        placeholder="ASAP"
        actionButton={
          date ? (
            <TextLink inRow onPress={() => options.setFieldValue("date", null)}>
              Clear
            </TextLink>
          ) : null
        }
      />
      <ModalText flex disabled label="Order Estimate" value={estimate} />
    </View>
  );
}

export function OrderTypes({
  options,
  types,
  onChoose,
}: Props & { types: OrderType[]; onChoose: (id: number) => void }) {
  const data = offeredTypes(types).map(({ ID, NAME, TAX_DISABLED }) => ({
    label: NAME,
    value: ID,
    mark: TAX_DISABLED ? taxFree : null,
  }));
  return (
    <ModalSelector
      options={options}
      name="type"
      label="Order Type"
      data={data}
      onChange={(_, { value }) => onChoose(value)}
    />
  );
}

interface DeliveryProps extends Props {
  isDelivery: boolean;
  onPick: (address: PickedAddress) => void;
}

/** The notes; for a delivery between its address and the map. */
export function DeliveryAndNotes({ options, isDelivery, onPick }: DeliveryProps) {
  const { latitude, longitude, name } = options.values;
  const callout = useDeferredValue(latitude === null ? "" : name); // the map follows once the letter shows
  return (
    <>
      {isDelivery && (
        <Watching options={options} names={["door", "lineOne", "lineTwo", "city", "state", "zipcode", "latitude"]}>
          <DeliveryFields options={options} onPick={onPick} />
        </Watching>
      )}
      <Watching options={options} names={["notes"]}>
        <ModalText options={options} name="notes" label="Notes" placeholder="Order Notes" />
      </Watching>
      {isDelivery && (
        <>
          <Watching options={options} names={["deliveryNotes"]}>
            <ModalText
              hideHeader
              options={options}
              name="deliveryNotes"
              label="Delivery Notes"
              placeholder="Delivery Notes"
            />
          </Watching>
          <Watching options={options} names={["latitude", "longitude"]} also={callout}>
            <View style={styles.map}>
              <ZoneMap
                pin={latitude === null ? null : { LATITUDE: latitude, LONGITUDE: longitude }}
                callout={callout}
              />
            </View>
          </Watching>
        </>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: SPACE.XL },
  map: { marginTop: SPACE.XXL },
  mark: {
    width: 24,
    height: 24,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 6,
    backgroundColor: WHITE,
  },
});

const taxFree = (
  <View style={styles.mark}>
    <TaxFreeIcon />
  </View>
);
