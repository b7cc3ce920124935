// The points of a ticket that was paid without a customer.
import { request } from "./request";

/** Who got the points of a ticket, and how many they have now. */
export interface ClaimReply {
  ACCOUNT: { ID: number; FULL_NAME: string };
  POINTS: number;
  POINTS_EARNED: number;
}

/** By either of its ids. */
export const claimTicket = (id: number | string, PHONE: string) =>
  request<ClaimReply>(`tickets/${id}/claim`, "POST", { PHONE });

/** Later sales with the card that paid earn points by themselves. */
export const linkTicketCard = (id: number) => request(`tickets/${id}/claim/card`, "POST");
