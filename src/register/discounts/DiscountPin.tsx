import { Component, createRef } from "react";
import { UserPinModal } from "@/access/UserPinModal";
import { fetchPermitted } from "@/backoffice/employees";
import { PERMISSIONS } from "@/records/permissions";
import { locationSetting } from "@/records/settings";
import { getStore } from "@/running";
import { watchCart } from "../watchCart";

const { SALES, TEAM } = PERMISSIONS;
const sufficient = [SALES.DISCOUNTS_FULL, SALES.FULL, TEAM.DISCOUNTS_APPLY, TEAM.FULL].map(({ id }) => id);

/** Lets somebody give a discount: where the location protects them, an employee who may has to type their PIN. */
export class DiscountPin extends Component {
  private readonly pin = createRef<UserPinModal>();
  private give = (_employeeId: number | null) => {};

  /** Calls `give` with the employee who allowed it; at once, and with null, where nobody has to. */
  ask = (give: (employeeId: number | null) => void) => {
    if (locationSetting(getStore()?.getState().shop.settings ?? {}, "PIN_PROTECT_DISCOUNTS") !== "1") return give(null);
    const isInTime = watchCart();
    const allowed = () => {
      this.give = (employeeId) => void (isInTime() && give(employeeId)); // of this question: another may have followed
    };
    this.pin.current?.open(allowed, sufficient, "You do not have permission to give discounts.");
  };

  override render() {
    return (
      <UserPinModal
        ref={this.pin}
        check={fetchPermitted}
        onPinValidated={(employeeId) => this.give(employeeId as number)}
      />
    );
  }
}
