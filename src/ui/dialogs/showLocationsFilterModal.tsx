import { Image } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import type { Location } from "@/records/shop";
import { getStore } from "@/running";
import type { FilterItem } from "./FilterModal";
import { showFilterModal } from "./showFilterModal";

/** Asks for locations, of those that whoever unlocked the reports may see. */
export function showLocationsFilterModal(
  selected: (Location | FilterItem<Location>)[] = [],
  ofSameCompany = true,
): Promise<Location[]> {
  const { shop, reporting } = getStore()!.getState();
  const locations = (reporting.employee?.LOCATIONS ?? []) as Location[];
  const offered = ofSameCompany
    ? locations.filter(({ COMPANY_ID }) => Number(COMPANY_ID) === shop.location?.COMPANY_ID)
    : locations;
  const chosen = selected.map((location) => ("id" in location ? location : toItem(location)));
  return showFilterModal(offered.map(toItem), chosen, { label: "Select Locations", isSelectAll: true });
}

const toItem = (location: Location): FilterItem<Location> => ({
  id: location.ID,
  label: location.NAME,
  icon: <Image source={{ uri: getObjectImage(location, "LOGO", "appicon.png") }} style={picture} />,
  raw: location,
});

const picture = { width: 36, height: 36, borderRadius: 18 };
