import { service } from '#core/providers/index.ts';
import { type Argon2Input, argon2 } from './argon2.ts';
import { credentialHasher } from './credential-hasher.ts';

export const credentialHasherProvider = service('credentialHasher', () =>
  credentialHasher(typeof Worker === 'undefined' ? argon2 : inWorker),
);

function inWorker(input: Argon2Input): Promise<Uint8Array> {
  const worker = new Worker(new URL('./argon2-worker.ts', import.meta.url), { type: 'module' });
  return new Promise<Uint8Array>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<{ hash?: Uint8Array; error?: string }>) => {
      if (data.hash) resolve(data.hash);
      else reject(new Error(data.error));
    };
    worker.onerror = () => reject(new Error('The check of the secret could not run'));
    worker.postMessage(input);
  }).finally(() => worker.terminate());
}
