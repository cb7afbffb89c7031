import { service } from '#core/providers/index.ts';
import { openWorker } from '#platform/run-in-worker.ts';
import type { Piece } from './archive-packer.ts';
import type { Sealing } from './sealer.ts';

/** The steps of packing, in this order. Only the last one returns the file. */
export type PackingStep =
  | { readonly sealing: Sealing }
  | { readonly name: string; readonly piece: Piece }
  | { readonly manifest: object };

export interface Packer {
  tell(step: PackingStep): Promise<Blob | undefined>;
  /** Releases the packer. Must be called even if the backup is given up. */
  leave(): void;
}

/** Packs in a worker, so that the page stays responsive. */
export const packerProvider = service('packer', () =>
  typeof Worker === 'undefined' ? packHere : packInWorker,
);

async function packHere(): Promise<Packer> {
  const { packingHand } = await import('./packing-hand.ts');
  return { tell: packingHand(), leave: () => {} };
}

async function packInWorker(): Promise<Packer> {
  const worker = openWorker(new Worker(new URL('./packing-worker.ts', import.meta.url), { type: 'module' }));
  return { tell: (step) => worker.ask(step), leave: worker.end };
}
