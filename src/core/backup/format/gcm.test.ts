/*
 * Checks the portioned cipher against the AES-GCM of Web Crypto, ciphertext and tag together, with
 * random keys, nonces and contents.
 */
import { expect, it } from 'vitest';
import { Gcm, TAG_LENGTH } from './gcm.ts';

it.each([0, 1, 16, 100, 4096 + 7])(
  'encrypts %i bytes in portions as the browser does at once',
  async (length) => {
    const [key, nonce, plain] = [32, 12, length].map((size) => crypto.getRandomValues(new Uint8Array(size)));
    const whole = await crypto.subtle.importKey('raw', key!, 'AES-GCM', false, ['encrypt']);
    const expected = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce! }, whole, plain!);

    const gcm = await Gcm.create(key!, nonce!);
    const sum = await gcm.sum();
    const sealed = new Uint8Array(length + TAG_LENGTH);
    // 48 is a multiple of 16, as `crypt` and `add` need before the last portion. 100 bytes go as
    // 48, 48 and 4; for 0 only the tag is compared.
    for (let place = 0; place < length; place += 48) {
      const portion = await gcm.crypt(plain!.slice(place, place + 48), place);
      sum.add(portion);
      sealed.set(portion, place);
    }
    sealed.set(await gcm.tag(sum), length);
    expect(sealed).toEqual(new Uint8Array(expected));
  },
);
