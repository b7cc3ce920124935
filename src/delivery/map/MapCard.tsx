import { createRef, PureComponent, type RefObject } from "react";
import { MapView } from "@/platform/MapView";
import type { MapHandle, MapMarker } from "@/platform/map";
import type { DeliveryOrder } from "@/records/delivery";
import { getStore } from "@/running";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { BLACK } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";
import { labelOf } from "../dispatch/DeliveryItem";
import { colorOf } from "../dispatch/GroupPill";
import { EmployeeCards } from "../drivers/EmployeeCards";
import { renderMapProblem } from "../zones/ZoneMap";
import { toPoint, toRegion } from "../zones/zones";
import { MapButtons } from "./MapButtons";
import { OrderPin } from "./OrderPin";
import { StackedModal } from "./StackedModal";

const pick = ({ shop, delivery }: RootState) => ({ location: shop.location, groups: delivery.groups });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Shared with the list, whose rows move the map. */
  map: RefObject<MapHandle | null>;
  /** The orders of the view, and all delivery orders. */
  data: DeliveryOrder[];
  full: DeliveryOrder[];
  showInList: (order: DeliveryOrder) => void;
}

/** The location, a marker for each address that the view lists, and the drivers. */
class MapCard extends PureComponent<Props> {
  private readonly stacked = createRef<StackedModal>();
  /** Where it was left. Not followed: the stored region only ever comes from this map. */
  private readonly start = getStore()!.getState().delivery.region ?? toRegion(this.props.location);

  scrollToItem = ({ DELIVERY }: DeliveryOrder) => this.props.map.current?.jumpTo(toRegion(DELIVERY.ADDRESS));

  private toMarker([id, orders]: [string, DeliveryOrder[]]): MapMarker {
    const { groups, showInList, actions } = this.props;
    const first = orders[0]!;
    const tags = orders.map((order) => ({
      text: labelOf(order),
      color: colorOf(groups.find(hasId(order.DELIVERY.DELIVERY_GROUP_ID))),
    }));
    const isAlone = orders.length === 1;
    return {
      id,
      at: toPoint(first.DELIVERY.ADDRESS),
      label: tags.map(({ text }) => text).join(", "),
      look: tags.map(({ color }) => color).join(),
      view: <OrderPin tags={tags} />,
      callout: isAlone ? "Click to view ticket" : "Click to view tickets",
      onPress: () => {
        this.scrollToItem(first);
        if (isAlone) showInList(first);
      },
      onCalloutPress: () => (isAlone ? actions.updateDeliveryOrder(first) : this.stacked.current?.open(orders)),
    };
  }

  override render() {
    const { map, data, full, location, showInList, actions } = this.props;
    const name = location?.NAME ?? "";
    const view = <Icon name="home" size={30} color={BLACK} />;
    const home: MapMarker = { id: "home", at: toPoint(location), label: name, callout: name, view };
    return (
      <>
        <MapView
          ref={map}
          start={this.start}
          markers={[home, ...[...stackByAddress(data)].map((stack) => this.toMarker(stack))]}
          onSettle={actions.updateDeliveryRegion}
          renderProblem={renderMapProblem}
        />
        <MapButtons />
        <EmployeeCards orders={full} />
        <StackedModal ref={this.stacked} showInList={showInList} />
      </>
    );
  }
}

/** By their coordinates as they are stored. */
function stackByAddress(orders: DeliveryOrder[]) {
  const stacks = new Map<string, DeliveryOrder[]>();
  for (const order of orders) {
    const { ADDRESS } = order.DELIVERY;
    const place = `${ADDRESS?.LATITUDE},${ADDRESS?.LONGITUDE}`;
    stacks.set(place, [...(stacks.get(place) ?? []), order]);
  }
  return stacks;
}

export default setupReduxConnection(pick)(MapCard);
