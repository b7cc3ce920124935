import { defineSlice } from "../defineSlice";

/** The signed-in account, as the back office sends it. */
export interface Account {
  ID: number;
  [key: string]: unknown;
}

/** Who is signed in, and what this device is to the back office. */
export interface AuthState {
  account: Account | null;
  /** The account's authentication token. */
  token: string | null;
  /** The device token: this device speaks as the device that it names. */
  device: string | null;
  /** The `ID` of the location that the device is bound to. */
  location: number | null;
  /** The update channel chosen for this device; it outlives a sign-out. */
  codePushToken: string | null;
  /** Both set: the device is a customer display, paired under this id and secret. */
  secret: string | null;
  display: string | null;
  /** The device is a self-order stand. */
  kiosk: boolean;
}

const { sets, merges, reducer } = defineSlice<AuthState>({
  account: null,
  token: null,
  device: null,
  location: null,
  codePushToken: null,
  secret: null,
  display: null,
  kiosk: false,
});

export const updateAuthCredentials = merges("UPDATE_AUTH");
export const updateCodepushToken = sets("codePushToken", "UPDATE_CODEPUSH_TOKEN");

export default reducer();
