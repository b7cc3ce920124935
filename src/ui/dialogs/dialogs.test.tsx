import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef, type ReactElement, type Ref } from "react";
import { Provider, useSelector } from "react-redux";
import { systemAlert } from "@/platform/alert";
import { exampleEmployees } from "@/records/examples";
import type { Employee } from "@/records/shop";
import { confirmAlert } from "@/store/confirmAlert";
import type { RootState } from "@/store/reducer";
import { setupStore } from "@/store/setupStore";
import { updateLayout } from "@/store/slices/layout";
import { updateEmployee } from "@/store/slices/shop";
import { ignore } from "@/values/ignore";
import { ModalText } from "../fields/ModalText";
import { TaveForm } from "../fields/TaveForm";
import { AmountModal } from "./AmountModal";
import { closeModals, showAlert, showConfirm } from "./alerts";
import { ConfirmModal } from "./ConfirmModal";
import { FullModal } from "./FullModal";
import { leaveSheets, topSheet } from "./openSheets";
import { PinModal } from "./PinModal";
import { Sheet } from "./Sheet";
import { SheetLayer } from "./SheetLayer";
import { TabModal } from "./TabModal";
import { TextFieldModal } from "./TextFieldModal";

const mockGoBack: (() => boolean)[] = [];
jest.mock("@/platform/backButton", () => ({
  onBackButton: (handle: () => boolean) => {
    mockGoBack.push(handle);
    return () => mockGoBack.pop();
  },
}));

const withApp = (app?: ReactElement) => (
  <Provider store={setupStore()}>
    <SheetLayer>{app}</SheetLayer>
  </Provider>
);
const renderApp = (app?: ReactElement) => render(withApp(app));

const button = (name: string) => screen.getByRole("button", { name });
const press = (name: string) => fireEvent.press(button(name));
const wait = (ms = 1000) => act(() => jest.advanceTimersByTimeAsync(ms));
const goBack = async () => {
  await act(async () => mockGoBack.at(-1)?.());
  await wait();
};

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  act(closeModals);
  jest.useRealTimers();
});

test("the notice that the first question has closed doesn't answer the second", async () => {
  const dialog = createRef<ConfirmModal>();
  renderApp(<ConfirmModal ref={dialog} />);
  const answers: unknown[] = [];
  const ask = async () => {
    answers.push(await dialog.current?.open("First?"));
    answers.push(await dialog.current?.open("Second?"));
  };
  await act(async () => void ask());
  press("Yes");
  await wait();
  expect(answers).toEqual([true]);
  screen.getByText("Second?");
  await goBack();
  expect(answers).toEqual([true, false]);
  expect(screen.queryByText("Second?")).toBeNull();
});

test("code can ask from anywhere, and each question has its own answer", async () => {
  renderApp();
  const answers: string[] = [];
  const ask = (title: string) =>
    showConfirm(title, "").then(
      () => answers.push(`${title} yes`),
      () => answers.push(`${title} no`),
    );
  act(() => {
    ask("Below");
    ask("Above");
  });
  await wait();
  press("Confirm"); // that of the one above: what it covers can't be reached
  await wait();
  expect(answers).toEqual(["Above yes"]);
  await goBack();
  expect(answers).toEqual(["Above yes", "Below no"]);
  expect(setupStore().getState().layout.modals).toEqual([]);

  act(() => showAlert("Printer not found", ""));
  await wait();
  act(closeModals);
  expect(screen.queryByText("Printer not found")).toBeNull();
});

test('a question ends as a "No" when the register locks, and a message waits for whoever opens it', async () => {
  const dialog = createRef<ConfirmModal>();
  renderApp(<ConfirmModal ref={dialog} />);
  const unlock = (employee: Employee | null) => act(() => void setupStore().dispatch(updateEmployee(employee)));
  const answers: unknown[] = [];
  unlock(exampleEmployees.barista);
  await act(async () => {
    dialog.current!.open("Void it?").then((answer) => answers.push(answer));
    confirmAlert("Delete it?").catch(() => answers.push("rejected"));
    showAlert("Printer not found", "");
  });
  await wait();
  unlock(null);
  await wait();
  expect(answers.sort()).toEqual([false, "rejected"]);
  act(() => void confirmAlert("Log out?").catch(() => answers.push("rejected too"))); // nobody was signed in
  await wait();
  unlock(exampleEmployees.cook);
  await wait();
  screen.getByText("Printer not found");
  press("Continue");
  await wait();
  screen.getByText("Log out?");
  press("Yes");
  await wait();
  expect(answers).toHaveLength(2);
  unlock(null);
});

test("an alert that only tells something lies below the lock, outlasts the screen behind it, and is read once", async () => {
  const lock = createRef<Sheet>();
  const dialog = createRef<Sheet>();
  renderApp(
    <>
      <Sheet ref={lock} staysOnTop isLocked />
      <Sheet ref={dialog}>Order of Ada</Sheet>
    </>,
  );
  const isRead = jest.fn();
  act(() => systemAlert("Give it back", "Ada has paid $5.00.", [{ text: "Done", onPress: isRead }], isRead));
  fireEvent.press(screen.getByTestId("backdrop", { includeHiddenElements: true })); // the finger meant the screen
  act(() => dialog.current!.open());
  await wait();
  expect(topSheet()?.props.label).toBe("Give it back"); // above what opened after it
  act(() => lock.current!.open());
  expect(topSheet()).toBe(lock.current);
  act(() => leaveSheets());
  await wait();
  act(() => lock.current!.close());
  await wait();
  expect([screen.queryByText("Order of Ada"), isRead.mock.calls]).toEqual([null, []]);
  press("Done");
  await wait();
  expect([screen.queryByText("Give it back"), isRead.mock.calls]).toEqual([null, [[]]]);
});

test("a tap beside a sheet throws nothing away that was entered, unless the user says so", async () => {
  const dialog = createRef<Sheet>();
  const values = { name: "" };
  renderApp(
    <Sheet ref={dialog}>
      <TaveForm values={values} onSubmit={() => {}}>
        {({ options }) => <ModalText label="Name" name="name" options={options} />}
      </TaveForm>
    </Sheet>,
  );
  const tapBeside = async () => {
    fireEvent.press(screen.getByTestId("backdrop", { includeHiddenElements: true }));
    await wait();
  };
  act(() => dialog.current!.open());
  await tapBeside();
  expect(topSheet()).toBeUndefined();

  act(() => dialog.current!.open());
  fireEvent.changeText(screen.getByLabelText("Name"), "Latte");
  await wait();
  for (const answer of ["No", "Yes"]) {
    await tapBeside();
    screen.getByText("Close Without Saving?");
    press(answer);
    await wait();
    expect(topSheet()).toBe(answer === "No" ? dialog.current : undefined);
  }
});

test("the button of a dialog works again after its work failed, and never runs it twice at once", async () => {
  const dialog = createRef<FullModal>();
  let fail = () => {};
  const save = jest.fn(
    () =>
      new Promise((_, reject) => {
        fail = () => reject(new Error("offline"));
      }),
  );
  renderApp(<FullModal ref={dialog} title="Edit" onPress={save} />);
  act(() => dialog.current?.open());
  press("Save");
  press("Save");
  press("Back");
  await wait();
  act(() => dialog.current?.open()); // its work still goes on
  press("Save");
  expect(save).toHaveBeenCalledTimes(1);
  await act(async () => fail());
  press("Save");
  expect(save).toHaveBeenCalledTimes(2);
});

test("a button of which news have just made another takes no tap: that was meant for the first", async () => {
  const dialog = createRef<FullModal>();
  const work = jest.fn();
  const draw = (text: string) =>
    withApp(<FullModal ref={dialog} title="Driver" buttonText={text} onPress={() => work(text)} />);
  const { rerender } = render(draw("Start Run"));
  act(() => dialog.current?.open());
  await wait();
  rerender(draw("End Run"));
  const tap = () => fireEvent.press(button("End Run"), { nativeEvent: { pageX: 900, pageY: 60 } });
  tap();
  expect(work).not.toHaveBeenCalled();
  await wait();
  tap();
  expect(work).toHaveBeenCalledWith("End Run");
});

test("a PIN is hidden, needed, and can be typed again after it was refused", async () => {
  const dialog = createRef<PinModal>();
  const check = jest.fn(async (_pin: string) => "Wrong PIN");
  renderApp(<PinModal ref={dialog} check={check} />);
  let answer: unknown;
  await act(async () => void dialog.current?.open().then((pin) => (answer = pin)));
  press("Submit");
  await wait();
  screen.getByText("Pin is required");
  expect(check).not.toHaveBeenCalled();

  for (const pin of ["1111", "2222"]) {
    fireEvent.changeText(screen.getByLabelText("Enter Employee Pin"), pin);
    press("Submit");
    await wait();
    screen.getByText("Wrong PIN");
  }
  expect(check).toHaveBeenCalledTimes(2);
  expect(answer).toBe("1111");
  expect(screen.getByLabelText("Enter Employee Pin").props.secureTextEntry).toBe(true);
});

test("the late answer to a PIN opens nothing for whoever types the next one", async () => {
  const dialog = createRef<PinModal>();
  const answers: ((problem: string | null) => void)[] = [];
  const open = jest.fn();
  renderApp(<PinModal ref={dialog} check={() => new Promise((resolve) => answers.push(resolve))} onAccepted={open} />);
  for (const pin of ["1111", "2222"]) {
    await act(async () => void dialog.current?.open());
    fireEvent.changeText(screen.getByLabelText("Enter Employee Pin"), pin);
    press("Submit");
    if (pin === "1111") await goBack();
  }
  await act(async () => answers[0]!(null));
  await wait();
  expect(open).not.toHaveBeenCalled();
  await act(async () => answers[1]!("Wrong PIN"));
  await wait();
  screen.getByText("Wrong PIN");
  expect(open).not.toHaveBeenCalled();
});

test("a PIN, an amount or notes that are being typed go with whoever types them", async () => {
  const pin = createRef<PinModal>();
  const amount = createRef<AmountModal>();
  const notes = createRef<TextFieldModal>();
  renderApp(
    <>
      <PinModal ref={pin} />
      <AmountModal ref={amount} />
      <TextFieldModal ref={notes} />
    </>,
  );
  const unlock = (employee: Employee | null) => act(() => void setupStore().dispatch(updateEmployee(employee)));
  const take = jest.fn();
  for (const open of [
    () => pin.current!.open().then(take),
    () => amount.current!.open({ title: "Discount", label: "Amount", placeholder: "", onSubmit: take }),
    () => notes.current!.open().then(take, ignore),
  ]) {
    unlock(exampleEmployees.manager);
    await act(async () => void open());
    await wait();
    expect(topSheet()).toBeTruthy();
    unlock(null);
    await wait();
    expect(topSheet()).toBeFalsy();
  }
  expect(take).not.toHaveBeenCalled();
});

test("what a dialog shows never meets a newer store with the older props of its owner", async () => {
  const met = new Set<string>();
  const dialog = createRef<TabModal>();
  setupStore().dispatch(updateLayout({ window: { width: 1, height: 1 } }));
  renderApp(<Owner dialog={dialog} onDraw={(widths) => met.add(widths)} />);
  act(() => dialog.current?.open());
  act(() => void setupStore().dispatch(updateLayout({ window: { width: 2, height: 1 } })));
  expect([...met]).toEqual(["1 1", "2 2"]);
});

const useWidth = () => useSelector((state: RootState) => state.layout.window.width);

const Owner = ({ dialog, onDraw }: { dialog: Ref<TabModal>; onDraw: (widths: string) => void }) => (
  <TabModal ref={dialog} tabs={[]}>
    <Content ownersWidth={useWidth()} onDraw={onDraw} />
  </TabModal>
);

const Content = ({ ownersWidth, onDraw }: { ownersWidth: number; onDraw: (widths: string) => void }) => {
  onDraw(`${ownersWidth} ${useWidth()}`);
  return null;
};

test("a dialog that opens while the lock is there waits below it", async () => {
  const lock = createRef<Sheet>();
  renderApp(<Sheet ref={lock} staysOnTop />);
  act(() => lock.current!.open());
  act(() => void showAlert("Later", "Not now"));
  await wait();
  expect(topSheet()).toBe(lock.current);
  act(() => lock.current!.close());
  await wait();
  screen.getByText("Later");
});
