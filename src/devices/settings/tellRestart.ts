import { getStore } from "@/running";
import { showAlert } from "@/ui/dialogs/alerts";

/**
 * No event tells of legacy printers and label printers. Until a register reads its own again, slips go on coming out at the
 * old address.
 */
export function tellRestart(...hosts: (number | null | undefined)[]): void {
  const { devices, device } = getStore()!.getState().shop;
  const others = devices.filter(({ ID, STATUS }) => ID !== device?.ID && Number(STATUS) === 1 && hosts.includes(ID));
  if (others.length === 0) return;
  const names = others.map(({ NAME }) => NAME).join(", ");
  showAlert("Restart Needed", `Please restart ${names}. Otherwise, this changes there only by tomorrow.`);
}
