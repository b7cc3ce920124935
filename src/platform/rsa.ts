// RSA with OAEP, for short texts. Keys are PEM texts, and what is encrypted is Base64.

/** The library is large. A browser has to fetch it while it still has a connection; it runs when it is first used. */
export const prepareRsa = () => import("./rsaLibrary");

export async function encryptText(text: string, publicKey: string): Promise<string> {
  const { pki, util, md } = (await prepareRsa()).openLibrary();
  const options = { md: md.sha256.create() };
  return util.encode64(pki.publicKeyFromPem(publicKey).encrypt(util.encodeUtf8(text), "RSA-OAEP", options));
}

export async function decryptText(text: string, privateKey: string): Promise<string> {
  const { pki, util, md } = (await prepareRsa()).openLibrary();
  const options = { md: md.sha256.create() };
  return util.decodeUtf8(pki.privateKeyFromPem(privateKey).decrypt(util.decode64(text), "RSA-OAEP", options));
}
