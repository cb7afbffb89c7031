import { joinBytes } from '#core/data/join-bytes.ts';
import { ApiError } from './api-error.ts';

/** How long a connection may say nothing in the middle of an answer. */
const SILENCE = 45_000;

/** The bytes of an answer as they arrive. When no more of them come, it fails rather than wait for ever. */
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

/** All of an answer, however long it takes to arrive. */
export async function bytesOf(answer: Response): Promise<Uint8Array<ArrayBuffer>> {
  const parts: Uint8Array<ArrayBuffer>[] = [];
  for await (const part of partsOf(answer)) parts.push(part);
  return joinBytes(parts);
}

/** Waits for something of the network, but not for ever. */
export function soon<T>(part: Promise<T>, silence = SILENCE): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new ApiError('timeout', 'timeout')), silence);
    part
      .then(resolve, () => reject(new ApiError('network', 'network_error')))
      .finally(() => clearTimeout(timer));
  });
}
