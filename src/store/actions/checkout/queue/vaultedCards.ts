import { createCardToken } from "@/backoffice/cardProcessor";
import { request } from "@/backoffice/request";
import type { OfflineCrypt, PaymentSource, ProcessorPaymentIntent } from "@/records/checkout";
import {
  findInVault,
  openVaultEntry,
  removeFromVault,
  softAddPaymentToVault,
} from "@/store/actions/checkout/cards/vault";
import type { Thunk } from "@/store/reducer";
import { updateOfflineCrypt } from "@/store/slices/offline";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";

/** The back office gives out the private half of a key only for a new key in its place. */
interface Rotation {
  /** Of the key record that is retired. */
  UNIQUE_ID: string;
  DECRYPTION_KEY: string;
  VAULT: OfflineCrypt;
}

/** Puts a tender in the place of another in its queued sale. Resolves once that lies on the device. */
export type Replace = (source: PaymentSource, by: PaymentSource) => Promise<void>;

/** Has a tender's card pay, unless an earlier charge may have done so. */
export type ChargeOnce = (source: PaymentSource, charge: () => Promise<PaymentSource>) => Promise<PaymentSource>;

/** Retires the key that cards were stored under until now, for one run through the queue. Never rejects. */
export const openVaultedCards = (): Thunk<Promise<VaultedCards>> => async (dispatch, getState) => {
  const rotate = async () => {
    const { UNIQUE_ID } = getState().offline.crypt ?? (await request<OfflineCrypt>("crypt/vorerozu"));
    return request<Rotation>("crypt/vorerozu", "POST", { UNIQUE_ID });
  };
  const rotation = await whileBound(getState, rotate()).catch(() => null);
  if (rotation) dispatch(updateOfflineCrypt(rotation.VAULT)); // at once: a card may be keyed during the run
  return new VaultedCards(rotation, getState().shop.location?.ID);
};

/** Charges the cards that were keyed offline. Whenever the app ends, every queued sale names an entry that is there. */
class VaultedCards {
  /** Those of earlier key records, by `UNIQUE_ID`. */
  private readonly privateKeys = new Map<string, Promise<string>>();

  constructor(
    private readonly rotation: Rotation | null,
    private readonly location?: number,
  ) {}

  /** Gives a sale's tenders as the back office takes them. Rejects at the first card that doesn't pay. */
  async charge(sources: PaymentSource[], replace: Replace, chargeOnce: ChargeOnce): Promise<PaymentSource[]> {
    const charged: PaymentSource[] = [];
    for (const source of sources)
      charged.push(isVaulted(source) ? await this.chargeCard(source, replace, chargeOnce) : source);
    return charged;
  }

  private async chargeCard(source: PaymentSource, replace: Replace, chargeOnce: ChargeOnce): Promise<PaymentSource> {
    const { CONTENT, AMOUNT } = source;
    // An older version has queued the card's details themselves.
    const CARD = typeof CONTENT === "string" ? { token: await this.tokenise(CONTENT) } : CONTENT;
    const body = { LOCATION_ID: this.location, AMOUNT, CONFIRM: true, CARD };
    const charged = await chargeOnce(source, async () => {
      const INTENT = await request<ProcessorPaymentIntent>("terminal/checkout/manual/offline", "POST", body);
      const paid: PaymentSource = { ...source, TYPE: "CARD_NOT_PRESENT", CONTENT: INTENT.id, INTENT };
      await replace(source, paid);
      return paid;
    });
    if (typeof CONTENT === "string") await removeFromVault(CONTENT).catch(ignore);
    return charged;
  }

  private async tokenise(key: string): Promise<string> {
    const entry = await findInVault(key);
    if (!entry) throw new Error("The card is no longer stored on this device.");
    const { token } = await createCardToken(await openVaultEntry(entry, await this.fetchPrivateKey(entry.CRYPT_ID)));
    if (!token) throw new Error("Card Information Incorrect");
    return token.id;
  }

  private fetchPrivateKey(id: string): Promise<string> | string {
    const { rotation, privateKeys } = this;
    if (!rotation) throw new Error("The back office did not give out the key to the stored card.");
    if (id === rotation.UNIQUE_ID) return rotation.DECRYPTION_KEY;
    const key =
      privateKeys.get(id) ??
      request<Rotation>(`crypt/vorerozu/${id}`).then(
        ({ DECRYPTION_KEY }) => DECRYPTION_KEY,
        () => Promise.reject("CRYPT_FETCH_ERROR"),
      );
    privateKeys.set(id, key);
    return key;
  }

  /** Moves the cards of a sale that stays queued from the retired key under the new one. Where that fails, they stay. */
  async rekey(sources: PaymentSource[], replace: Replace): Promise<void> {
    for (const source of sources.filter(isVaulted)) await this.rekeyCard(source, replace).catch(ignore);
  }

  private async rekeyCard(source: PaymentSource, replace: Replace): Promise<void> {
    const { rotation } = this;
    const key = String(source.CONTENT);
    const entry = await findInVault(key);
    if (!rotation || entry?.CRYPT_ID !== rotation.UNIQUE_ID) return;
    const CONTENT = await softAddPaymentToVault(rotation.VAULT, await openVaultEntry(entry, rotation.DECRYPTION_KEY));
    await replace(source, { ...source, CONTENT });
    await removeFromVault(key);
  }
}

export type { VaultedCards };

const isVaulted = ({ TYPE }: PaymentSource) => TYPE === "OFFLINE_CARD";

/** The tenders for a log. */
export const withoutCardDetails = (sources: PaymentSource[]): PaymentSource[] =>
  sources.map((source) =>
    isVaulted(source) && typeof source.CONTENT !== "string" ? { ...source, CONTENT: null } : source,
  );
