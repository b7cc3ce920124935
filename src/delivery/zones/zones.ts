// Which zone an address lies in, and what a delivery there costs.

import { getPreciseDistance, isPointInPolygon } from "geolib";
import type { MapShape, Point, Region } from "@/platform/map";
import type { Cents } from "@/records/common";
import type { DeliveryZone } from "@/records/delivery";
import { getStore } from "@/running";
import { COLORS } from "@/ui/colors";
import { hexToRgb } from "@/values/colors";

/** The first enabled zone that holds the point. */
export function findDeliveryZone(latitude: number, longitude: number): DeliveryZone | null {
  const { zones } = getStore()!.getState().delivery;
  return zones.find((zone) => zone.ENABLED && isInZone({ latitude, longitude }, zone)) ?? null;
}

/** By the first zone that holds the point, enabled or not, and the distance as the crow flies; else the flat fee. */
export function findDeliveryFee(latitude: number, longitude: number): Cents {
  const { delivery, shop } = getStore()!.getState();
  const point = { latitude, longitude };
  const zone = delivery.zones.find((each) => isInZone(point, each));
  if (!zone) return Number.parseInt(String(shop.settings.DELIVERY_FEE), 10);
  return zone.DELIVERY_FEE + Math.round(getMiles(point, toPoint(shop.location)) * Math.max(zone.DELIVERY_FEE_MILE, 0));
}

export const isInZone = (point: Point, { POINTS }: Pick<DeliveryZone, "POINTS">): boolean =>
  POINTS?.length >= 3 && isPointInPolygon(point, POINTS.map(toPoint));

const getMiles = (from: Point, to: Point): number => getPreciseDistance(from, to) / 1609.344;

/** The back office writes degrees as numbers or as texts. */
export interface Place {
  LATITUDE?: number | string | null;
  LONGITUDE?: number | string | null;
}

/** A place without coordinates lies at 0, 0. */
export const toPoint = (place: Place | null | undefined): Point => ({
  latitude: Number.parseFloat(String(place?.LATITUDE)) || 0,
  longitude: Number.parseFloat(String(place?.LONGITUDE)) || 0,
});

/** Some miles around a place. */
export const toRegion = (place: Place | null | undefined): Region => ({
  ...toPoint(place),
  latitudeDelta: 0.1,
  longitudeDelta: 0.1,
});

export function toShape({ ID, POINTS, COLOR }: DeliveryZone): MapShape {
  return {
    id: String(ID),
    points: (POINTS ?? []).map(toPoint),
    stroke: COLORS.ZONE_OUTLINE,
    fill: `rgba(${hexToRgb(COLOR ?? "")},0.5)`,
  };
}
