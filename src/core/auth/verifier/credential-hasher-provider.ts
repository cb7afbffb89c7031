/*
 * Provides the credential hasher, which hashes in a worker where the platform has one and
 * otherwise on the calling thread.
 */
import { service } from '#core/providers/index.ts';
import { runInWorker } from '#platform/run-in-worker.ts';
import type { Argon2Input } from './argon2.ts';
import { credentialHasher } from './credential-hasher.ts';

export const credentialHasherProvider = service('credentialHasher', () =>
  credentialHasher(typeof Worker === 'undefined' ? here : inWorker),
);

/** Loaded when needed, as it would make up much of the app's first script. */
async function here(input: Argon2Input): Promise<Uint8Array> {
  const { argon2 } = await import('./argon2.ts');
  return argon2(input);
}

function inWorker(input: Argon2Input): Promise<Uint8Array> {
  // Each hash starts its own worker. It has to be a module worker because its script uses imports.
  const worker = new Worker(new URL('./argon2-worker.ts', import.meta.url), { type: 'module' });
  return runInWorker(worker, input);
}
