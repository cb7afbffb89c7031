const alphabet = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';
const LENGTH = 22;

/** A random token for the link by which a customer follows their repair. It cannot be guessed. */
export function newTrackingToken(): string {
  let token = '';
  while (token.length < LENGTH) {
    for (const byte of crypto.getRandomValues(new Uint8Array(LENGTH))) {
      // 248 is the largest multiple of 62 in a byte. Higher bytes would make some letters more likely than others.
      if (byte < 248 && token.length < LENGTH) token += alphabet[byte % 62];
    }
  }
  return token;
}
