import { service } from '#core/providers/index.ts';
import { runInWorker } from '#platform/run-in-worker.ts';
import { type Argon2Input, argon2 } from './argon2.ts';
import { credentialHasher } from './credential-hasher.ts';

export const credentialHasherProvider = service('credentialHasher', () =>
  credentialHasher(typeof Worker === 'undefined' ? argon2 : inWorker),
);

function inWorker(input: Argon2Input): Promise<Uint8Array> {
  const worker = new Worker(new URL('./argon2-worker.ts', import.meta.url), { type: 'module' });
  return runInWorker(worker, input);
}
