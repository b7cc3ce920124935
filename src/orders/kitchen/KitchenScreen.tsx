import { useIsFocused } from "@react-navigation/native";
import { useSelector } from "react-redux";
import { KeepAwake } from "@/platform/KeepAwake";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import QuickTicketScreen from "../quick/QuickTicketScreen";
import TicketScreen from "./TicketScreen";

/** The one of the two kitchen screens that the location has chosen. Behind another screen it would only take time. */
export default function KitchenScreen() {
  const isQuick = useSelector(({ shop }: RootState) => locationSetting(shop.settings, "QUICK_KDS_FORMAT") === "1");
  if (!useIsFocused()) return null;
  return (
    <>
      <KeepAwake />
      {isQuick ? <QuickTicketScreen /> : <TicketScreen />}
    </>
  );
}
