import { newId } from '#core/data/new-id.ts';
import type { Random } from '../sample/random.ts';

/**
 * Makes all that the app draws by chance, such as the ids of rows, follow from a seed: rows of the same moment are ordered by
 * their ids. Returns a function that ends this.
 */
export function repeatableIds(random: Random): () => void {
  const { getRandomValues } = crypto;
  let isDrawn = false;
  crypto.getRandomValues = <T extends ArrayBufferView | null>(array: T): T => {
    isDrawn = true;
    if (array) {
      const bytes = new Uint8Array(array.buffer, array.byteOffset, array.byteLength);
      bytes.set(random.bytes(bytes.length));
    }
    return array;
  };
  // Ids are drawn in advance. Those left from an earlier history are used up first.
  while (!isDrawn) newId();
  return () => {
    crypto.getRandomValues = getRandomValues;
  };
}
