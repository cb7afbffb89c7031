import { joinBytes } from '#core/data/join-bytes.ts';
import { ApiError } from './api-error.ts';

/** How long the server may fall silent in the middle of an answer. */
const SILENCE = 45_000;

/** The bytes of an answer as they arrive. If they stop coming, it throws instead of waiting for ever. */
export async function* partsOf(answer: Response, silence = SILENCE): AsyncGenerator<Uint8Array<ArrayBuffer>> {
  const reader = answer.body?.getReader();
  if (!reader) return;
  try {
    for (;;) {
      const { done, value } = await soon(reader.read(), silence);
      if (done) return;
      yield value;
    }
  } finally {
    reader.cancel().catch(() => {});
  }
}

/** All bytes of an answer, however long they take to arrive. */
export async function bytesOf(answer: Response, silence?: number): Promise<Uint8Array<ArrayBuffer>> {
  const parts: Uint8Array<ArrayBuffer>[] = [];
  for await (const part of partsOf(answer, silence)) parts.push(part);
  return joinBytes(parts);
}

/** Waits for the network, but throws if that takes too long. */
export function soon<T>(part: Promise<T>, silence = SILENCE): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new ApiError('timeout', 'timeout')), silence);
    part
      .then(resolve, () => reject(new ApiError('network', 'network_error')))
      .finally(() => clearTimeout(timer));
  });
}
