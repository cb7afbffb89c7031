/** Two lower-case digits a byte. */
export function toHex(bytes: Uint8Array): string {
  // Without the padding, byte 10 would give 'a' instead of '0a'.
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

export function fromHex(text: string): Uint8Array<ArrayBuffer> {
  // `match` gives null for an empty text.
  return Uint8Array.from(text.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
}
