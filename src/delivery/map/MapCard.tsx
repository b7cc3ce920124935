/*
 * Draws the delivery map with a home marker, a marker for each address and the strip of drivers.
 * Orders are stacked by their coordinates, `liftTags` finds how far the tags of each stack must
 * rise, and `toMarker` turns both into what the map takes. When the map settles, its region goes
 * to the store and, if the zoom has changed, into `scale`, from which the lifts are worked out
 * again. The map is moved from here only by `scrollToItem`, through its ref.
 */
import { createRef, PureComponent } from "react";
import { getTownTiles } from "@/backoffice/config";
import { MapView } from "@/platform/MapView";
import type { MapHandle, MapMarker, Region } from "@/platform/map";
import type { DeliveryOrder } from "@/records/delivery";
import { getStore } from "@/running";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { BLACK } from "@/ui/colors";
import { isNarrow } from "@/ui/layout/windowShape";
import { Icon } from "@/ui/text/Icon";
import { labelOf } from "../dispatch/DeliveryItem";
import { colorOf } from "../dispatch/GroupPill";
import { EmployeeCards } from "../drivers/EmployeeCards";
import { renderMapProblem } from "../zones/ZoneMap";
import { toPoint, toRegion } from "../zones/zones";
import { liftTags } from "./liftTags";
import { MapButtons } from "./MapButtons";
import { OrderPin } from "./OrderPin";
import { StackedModal } from "./StackedModal";

/**
 * The groups give the tags their colours, and the window's size limits the room for which the
 * lifts are worked out.
 */
const pick = ({ shop, delivery, layout }: RootState) => ({
  location: shop.location,
  groups: delivery.groups,
  appWindow: layout.window,
});

/** What of the window is not map: the list, and the margins. */
const AROUND = { width: 380, height: 32 };
/** Where the list stands above the map. */
const ABOVE = { width: 24, height: 480 };

interface Props extends ReturnType<typeof pick>, WithActions {
  /** The orders of the view, and all delivery orders. */
  data: DeliveryOrder[];
  /**
   * Goes to the strip of drivers, whose counts must include orders that the view leaves out.
   */
  full: DeliveryOrder[];
  showInList: (order: DeliveryOrder) => void;
}

/** The location, a marker for each address that the view lists, and the drivers. */
class MapCard extends PureComponent<Props, { scale: Region }> {
  private readonly map = createRef<MapHandle>();
  private readonly stacked = createRef<StackedModal>();
  /** Where it was left. Not followed: the stored region only ever comes from this map. */
  private readonly start = getStore()!.getState().delivery.region ?? toRegion(this.props.location);
  /** A region that is as large as the one shown. */
  override state = { scale: this.start };

  /**
   * Follows the zoom at once instead of waiting for the map to settle, so that the tags are lifted
   * for the region it jumps to.
   */
  scrollToItem = ({ DELIVERY }: DeliveryOrder) => {
    const region = toRegion(DELIVERY.ADDRESS);
    this.map.current?.jumpTo(region);
    this.followZoom(region);
  };

  /**
   * The stored region is where the next map starts, as `start` is read once, when the component is
   * created.
   */
  private readonly settle = (region: Region) => {
    this.props.actions.updateDeliveryRegion(region);
    this.followZoom(region);
  };

  /**
   * A change of the zoom by up to 1% is ignored, so that mere panning doesn't draw every marker
   * anew. From a delta of 0.1, 0.1005 is ignored and 0.102 is taken. The comparison is with the
   * scale last kept, not with the last region, so small steps add up until they count.
   */
  private followZoom(scale: Region) {
    if (Math.abs(scale.latitudeDelta / this.state.scale.latitudeDelta - 1) > 0.01) this.setState({ scale });
  }

  private toMarkers(): MapMarker[] {
    const { data, location, appWindow } = this.props;
    const stacks = [...stackByAddress(data)];
    // The orders of a stack share their coordinates, so the first one's address stands for them
    // all.
    const pins = stacks.map(([, orders]) => ({ at: toPoint(orders[0]!.DELIVERY.ADDRESS), rows: orders.length }));
    const around = isNarrow(appWindow.width) ? ABOVE : AROUND;
    // Beside the list, a window of 1200 by 800 leaves 820 by 768 for the map.
    const room = { width: appWindow.width - around.width, height: appWindow.height - around.height };
    // The location has no tags of its own, but the others must not cover it. It goes last, so that
    // each stack finds its lift at its own index.
    const lifts = liftTags([...pins, { at: toPoint(location), rows: 0 }], this.state.scale, room);
    return stacks.map((stack, at) => this.toMarker(stack, lifts[at]!));
  }

  /**
   * `look` joins the lift and the colours into one string, such as "34,red,blue" for two tags that
   * rise by 34. It has to name whatever changes the pin's drawing besides the texts, which are in
   * `label`.
   */
  private toMarker([id, orders]: [string, DeliveryOrder[]], lift: number): MapMarker {
    const { groups, showInList, actions } = this.props;
    const first = orders[0]!;
    // In the order of the stack, so the first order gets the lowest tag. An order whose group
    // isn't found still gets a colour, since `colorOf` is called with undefined then.
    const tags = orders.map((order) => ({
      text: labelOf(order),
      color: colorOf(groups.find(hasId(order.DELIVERY.DELIVERY_GROUP_ID))),
    }));
    const isAlone = orders.length === 1;
    return {
      id,
      at: toPoint(first.DELIVERY.ADDRESS),
      label: tags.map(({ text }) => text).join(", "),
      look: [lift, ...tags.map(({ color }) => color)].join(),
      view: <OrderPin tags={tags} lift={lift} />,
      callout: isAlone ? "Click to view ticket" : "Click to view tickets",
      // A press centres the map in either case, but only a lone order can be shown in the list
      // right away.
      onPress: () => {
        this.scrollToItem(first);
        if (isAlone) showInList(first);
      },
      // For a stack, `StackedModal` has to ask first, and what is chosen there is shown in the
      // list instead of being opened as a ticket.
      onCalloutPress: () => (isAlone ? actions.updateDeliveryOrder(first) : this.stacked.current?.open(orders)),
    };
  }

  override render() {
    const { full, location, showInList } = this.props;
    const name = location?.NAME ?? "";
    const view = <Icon name="home" size={30} color={BLACK} />;
    const home: MapMarker = { id: "home", at: toPoint(location), label: name, callout: name, view };
    return (
      <>
        <MapView
          ref={this.map}
          start={this.start}
          tiles={getTownTiles()}
          markers={[home, ...this.toMarkers()]}
          onSettle={this.settle}
          renderProblem={renderMapProblem}
        />
        {buttons}
        <EmployeeCards orders={full} />
        <StackedModal ref={this.stacked} showInList={showInList} />
      </>
    );
  }
}

/** One element for good: no news draw them anew. */
const buttons = <MapButtons />;

/** By their coordinates as they are stored. */
function stackByAddress(orders: DeliveryOrder[]) {
  // A `Map` keeps the order of insertion, so both the stacks and the orders within them stand as
  // in the list given. Two orders at "40.1,-75.2" and one at "40.2,-75.2" make a stack of two and
  // a stack of one. Coordinates that differ in their last digit are different places, and orders
  // without an address share one key.
  const stacks = new Map<string, DeliveryOrder[]>();
  for (const order of orders) {
    const { ADDRESS } = order.DELIVERY;
    const place = `${ADDRESS?.LATITUDE},${ADDRESS?.LONGITUDE}`;
    stacks.set(place, [...(stacks.get(place) ?? []), order]);
  }
  return stacks;
}

/**
 * The connection supplies what `pick` returns, and the actions. The parent gives the rest of the
 * props.
 */
export default setupReduxConnection(pick)(MapCard);
