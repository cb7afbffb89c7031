const alphabet = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';
const LENGTH = 22;

/** What stands in the link by which a customer follows their repair: it cannot be guessed. */
export function newTrackingToken(): string {
  let token = '';
  while (token.length < LENGTH) {
    for (const byte of crypto.getRandomValues(new Uint8Array(LENGTH))) {
      // The last bytes would make some letters likelier than others.
      if (byte < 248 && token.length < LENGTH) token += alphabet[byte % 62];
    }
  }
  return token;
}
