import { createHmac } from 'node:crypto';

// The six digits of an authenticator app: RFC 6238 with its usual 30 seconds and SHA-1.

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

export function totpStep(now: number): number {
  return Math.floor(now / 30_000);
}

/** The code of a base 32 secret for one half-minute. */
export function totpCode(secret: string, step: number): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(step));
  const hash = createHmac('sha1', fromBase32(secret)).update(counter).digest();
  const offset = hash[19]! & 15;
  const number = hash.readUInt32BE(offset) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, '0');
}

function fromBase32(text: string): Buffer {
  const bits = [...text].map((letter) => letters.indexOf(letter).toString(2).padStart(5, '0')).join('');
  return Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => Number.parseInt(byte, 2)));
}
