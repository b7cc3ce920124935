import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { number, object } from "yup";
import { TaveButton } from "../buttons/TaveButton";
import { ModalText } from "./ModalText";
import { TaveForm } from "./TaveForm";

test("a form gets the texts as they are shown, and says what is wrong once it is sent", async () => {
  const phone = createRef<ModalText>();
  const save = jest.fn();
  const heard = jest.fn();
  const rules = object({ seats: number().typeError("Seats must be a number").required() });
  render(
    <TaveForm values={{ phone: "", price: "", seats: "two" }} schema={rules} onSubmit={save}>
      {({ handleSubmit, isValid, options }) => (
        <>
          <ModalText ref={phone} label="Phone" name="phone" options={options} phone />
          <ModalText label="Price" name="price" options={options} dollars onChangeText={heard} />
          <ModalText label="Seats" name="seats" options={options} />
          <TaveButton onPress={handleSubmit}>{isValid ? "Save" : "Check"}</TaveButton>
        </>
      )}
    </TaveForm>,
  );
  screen.getByText("Check");
  expect(phone.current?.getRawValue()).toBe("1");
  await act(async () => fireEvent.changeText(screen.getByLabelText("Phone"), "2125550123"));
  await act(async () => fireEvent.changeText(screen.getByLabelText("Price"), "125"));
  expect(phone.current?.getRawValue()).toBe("12125550123");
  expect(heard).toHaveBeenCalledWith("$1.25");
  expect(screen.queryByText("Seats must be a number")).toBeNull();

  fireEvent.press(screen.getByText("Check"));
  await screen.findByText("Seats must be a number");
  expect(save).not.toHaveBeenCalled();

  await act(async () => fireEvent.changeText(screen.getByLabelText("Seats"), "2"));
  await act(async () => fireEvent.press(screen.getByText("Save")));
  expect(save).toHaveBeenCalledWith({ phone: "(212) 555-0123", price: "$1.25", seats: "2" });
});

test("an amount that is refused as too much holds the form back until another is typed, or its field is gone", async () => {
  const save = jest.fn();
  const renderForm = (hasTip: boolean) => (
    <TaveForm values={{ tip: "$5.00" }} onSubmit={save}>
      {({ handleSubmit, options }) => (
        <>
          {hasTip && <ModalText label="Tip" name="tip" options={options} dollars />}
          <TaveButton onPress={handleSubmit}>Save</TaveButton>
        </>
      )}
    </TaveForm>
  );
  const type = (text: string) => act(async () => fireEvent.changeText(screen.getByLabelText("Tip"), text));
  const press = () => act(async () => fireEvent.press(screen.getByText("Save")));
  render(renderForm(true));
  await type("036000291452");
  fireEvent(screen.getByLabelText("Tip"), "blur");
  await press();
  screen.getByText("That is too much. Was it a barcode?");
  expect(save).not.toHaveBeenCalled();
  await type("300");
  await press();
  expect(save.mock.calls).toEqual([[{ tip: "$3.00" }]]);

  await type("036000291452");
  screen.rerender(renderForm(false));
  await press();
  expect(save).toHaveBeenCalledTimes(2);
});

test("a keypad's Enter submits once, although Android reports it going down and coming up", () => {
  const submit = jest.fn();
  render(<ModalText label="Price" value="1" onChangeText={() => {}} onSubmitEditing={submit} />);
  const field = screen.getByLabelText("Price");
  const press = () => {
    fireEvent(field, "submitEditing");
    fireEvent(field, "submitEditing");
  };
  press();
  fireEvent.changeText(field, "12");
  press();
  expect(submit).toHaveBeenCalledTimes(2);
});
