/*
 * Turns the messages of a `Packer` into calls on one archive, for the page and the worker alike.
 */
import { ArchivePacker } from './archive-packer.ts';
import type { PackingStep } from './packer.ts';

/** Carries out the steps of packing one archive. */
export function packingHand(): (step: PackingStep) => Promise<Blob | undefined> {
  // Kept between steps; the sealing step must come first to fill it.
  let archive: ArchivePacker | undefined;
  return async (step) => {
    if ('sealing' in step) archive = await ArchivePacker.create(step.sealing);
    else if ('manifest' in step) return archive!.end(step.manifest);
    else await archive!.add(step.name, step.piece);
    return undefined;
  };
}
