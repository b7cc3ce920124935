import { systemAlert } from "@/platform/alert";
import { decryptText, encryptText } from "@/platform/rsa";
import { storage } from "@/platform/storage";
import type { OfflineCrypt, RawCard } from "@/records/checkout";
import type { Time } from "@/records/common";
import type { Thunk } from "@/store/reducer";
import { randomSecureString } from "@/values/ids";
import { takeTurns } from "@/values/takeTurns";

// The cards that were keyed without a connection, until the queue charges them. They are encrypted under a key whose
// other half stays at the back office. The vault outlives a log-out, as the queues of other locations do that name
// entries of it: an entry goes only by its own key.

interface CardVaultEntry {
  /** The `UNIQUE_ID` of the key record that `DATA` is encrypted under. */
  CRYPT_ID: string;
  /** Absent once the card has been moved under a later key. */
  DATE_CREATED?: Time;
  DATA: string;
}

/** By vault key, which is all that a sale knows of its card. */
type Vault = Record<string, CardVaultEntry>;

/** Resolves with the card's vault key once it lies on the device. */
export const addPaymentToVault =
  (card: RawCard): Thunk<Promise<string>> =>
  async (_, getState) => {
    const { crypt } = getState().offline;
    if (crypt) return softAddPaymentToVault(crypt, card, { DATE_CREATED: Date.now() });
    systemAlert("Error with the Crypt");
    throw "PAYMENT_INVALID";
  };

/** The same under any key record. */
export async function softAddPaymentToVault(
  { UNIQUE_ID, ENCRYPTION_KEY }: OfflineCrypt,
  card: RawCard,
  more?: Pick<CardVaultEntry, "DATE_CREATED">,
): Promise<string> {
  const key = `card_${randomSecureString()}`;
  const entry = { CRYPT_ID: UNIQUE_ID, ...more, DATA: await encryptText(JSON.stringify(card), ENCRYPTION_KEY) };
  await updateLocalCrypt((vault) => ({ ...vault, [key]: entry }));
  return key;
}

export const findInVault = async (key: string): Promise<CardVaultEntry | undefined> =>
  (await inTurn(fetchLocalCrypt))[key];

export const removeFromVault = (key: string) => updateLocalCrypt(({ [key]: _, ...others }) => others);

export const openVaultEntry = async ({ DATA }: CardVaultEntry, privateKey: string): Promise<RawCard> =>
  JSON.parse(await decryptText(DATA, privateKey));

const NAME = "CARD_CRYPT";

/** A cashier may key a card while the queue is being sent, and one would write over the other. */
const inTurn = takeTurns();

const fetchLocalCrypt = async (): Promise<Vault> => JSON.parse((await storage.get(NAME)) || "{}");

const updateLocalCrypt = (change: (vault: Vault) => Vault) =>
  inTurn(async () => storage.set(NAME, JSON.stringify(change(await fetchLocalCrypt()))));
