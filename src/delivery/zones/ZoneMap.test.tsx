/*
 * Renders the map with a pin whose degrees are strings, in a store because `ZoneMap` selects from
 * it, and expects numbers at the marker.
 */
import { render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import { setupStore } from "@/store/setupStore";
import { ZoneMap } from "./ZoneMap";

test("an address is marked whose degrees came as texts", () => {
  render(
    <Provider store={setupStore()}>
      <ZoneMap pin={{ LATITUDE: "47.31", LONGITUDE: "-122.5" }} name="Ada" />
    </Provider>,
  );
  expect(screen.getByLabelText("Delivery address").props.coordinate).toEqual({ latitude: 47.31, longitude: -122.5 });
});
