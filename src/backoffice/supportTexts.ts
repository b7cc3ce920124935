// What these change comes back as an event, also to the device that asked.
import { request } from "./request";

export const sendText = (PHONE: string, CONTENT: string) => request("support/text/noorder", "POST", { PHONE, CONTENT });
export const markThreadRead = (PHONE: string) => request("support/text", "DELETE", { PHONE });
export const markAllRead = () => request("support/text/all", "DELETE");
