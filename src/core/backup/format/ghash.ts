/** For each byte of a block, 256 products of four words each. */
const BYTE_TABLE = 256 * 4;

/**
 * The sum with which AES-GCM proves a ciphertext complete, calculated piece by piece. The browser's own function needs
 * everything at once, and a shop's photos do not fit into a page's memory.
 */
export class Ghash {
  readonly #products: Uint32Array;
  readonly #sum = new Uint32Array(4);
  #length = 0;

  /** `unit` is a block of zeros, encrypted with the key. */
  constructor(unit: Uint8Array) {
    this.#products = productsOf(unit);
  }

  /** The length of every piece except the last must be a multiple of 16. */
  add(bytes: Uint8Array): void {
    this.#length += bytes.length;
    const whole = bytes.length - (bytes.length % 16);
    this.#addBlocks(bytes, whole);
    if (whole === bytes.length) return;
    const rest = new Uint8Array(16);
    rest.set(bytes.subarray(whole));
    this.#addBlocks(rest, 16);
  }

  end(): Uint8Array<ArrayBuffer> {
    const lengths = new DataView(new ArrayBuffer(16));
    lengths.setBigUint64(8, BigInt(this.#length) * 8n);
    this.#addBlocks(new Uint8Array(lengths.buffer), 16);
    const result = new DataView(new ArrayBuffer(16));
    for (const [index, word] of this.#sum.entries()) result.setUint32(index * 4, word);
    return new Uint8Array(result.buffer);
  }

  #addBlocks(bytes: Uint8Array, end: number): void {
    const products = this.#products;
    let [a, b, c, d] = this.#sum as unknown as [number, number, number, number];
    for (let start = 0; start < end; start += 16) {
      let [nextA, nextB, nextC, nextD] = [0, 0, 0, 0];
      for (let place = 0; place < 16; place++) {
        const word = place < 4 ? a : place < 8 ? b : place < 12 ? c : d;
        const byte = bytes[start + place]! ^ ((word >>> (24 - 8 * (place & 3))) & 0xff);
        const at = place * BYTE_TABLE + byte * 4;
        nextA ^= products[at]!;
        nextB ^= products[at + 1]!;
        nextC ^= products[at + 2]!;
        nextD ^= products[at + 3]!;
      }
      [a, b, c, d] = [nextA, nextB, nextC, nextD];
    }
    this.#sum.set([a, b, c, d]);
  }
}

/** What each byte of a block contributes to its product with the unit. The first bit of a block is its lowest power. */
function productsOf(unit: Uint8Array): Uint32Array {
  const products = new Uint32Array(16 * BYTE_TABLE);
  const view = new DataView(unit.buffer, unit.byteOffset, 16);
  let power = [0, 4, 8, 12].map((at) => view.getUint32(at)) as [number, number, number, number];
  for (let place = 0; place < 16; place++) {
    const table = place * BYTE_TABLE;
    for (let bit = 0x80; bit > 0; bit >>= 1) {
      products.set(power, table + bit * 4);
      power = timesX(power);
    }
    for (let byte = 1; byte < 256; byte++) {
      const low = byte & -byte;
      for (let word = 0; word < 4; word++) {
        const rest = products[table + (byte ^ low) * 4 + word]!;
        if (byte !== low) products[table + byte * 4 + word] = products[table + low * 4 + word]! ^ rest;
      }
    }
  }
  return products;
}

function timesX([a, b, c, d]: readonly [number, number, number, number]): [number, number, number, number] {
  const overflow = d & 1 ? 0xe1000000 : 0;
  return [
    ((a >>> 1) ^ overflow) >>> 0,
    ((b >>> 1) | (a << 31)) >>> 0,
    ((c >>> 1) | (b << 31)) >>> 0,
    ((d >>> 1) | (c << 31)) >>> 0,
  ];
}
