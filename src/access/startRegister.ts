import { LOCAL_STORAGE_DEVICE_TOKEN, LOCAL_STORAGE_LOCATION } from "@/backoffice/constants";
import { secureStorage } from "@/platform/secureStorage";
import { readTickets } from "@/realtime/missedSends";
import { closeListeners, setupListeners } from "@/realtime/setupListeners";
import { getStore } from "@/running";
import { loadOfflineCrypt } from "@/store/actions/checkout/cards/loadOfflineCrypt";
import { setupCardReaders } from "@/store/actions/devices/readers";
import { loadLegacyData } from "@/store/actions/session/loadLocation";
import { bindDevice } from "@/store/actions/session/session";
import { ignore } from "@/values/ignore";
import { setupTicketsClient } from "./setupTicketsClient";

/** From here on the tablet is the device that the token names: loads what its register needs. */
export async function startRegister(location: number, device: string): Promise<void> {
  const { dispatch } = getStore()!;
  closeListeners(); // a register that is set up anew still hears its former location
  await secureStorage.set(LOCAL_STORAGE_DEVICE_TOKEN, device);
  await secureStorage.set(LOCAL_STORAGE_LOCATION, String(location));
  await dispatch(bindDevice(device, location));
  setupTicketsClient();
  await dispatch(readTickets()); // these were there before: what is sent from now on is announced once it is connected
  await dispatch(loadLegacyData()); // a register that starts again has it stored, and reads it once it is connected
  await connectRegister();
}

/** How every start of a register ends, once its tickets are read: with its offline key, its readers and its connection. */
export async function connectRegister(): Promise<void> {
  const { dispatch } = getStore()!;
  dispatch(loadOfflineCrypt()).catch(ignore);
  dispatch(setupCardReaders());
  await setupListeners();
}
