/*
 * Sends the part API a copy of the part that is marked active, next to the unchanged part, and
 * returns that copy once the call has succeeded.
 */
import type { Container } from '#core/providers/index.ts';
import { partApiProvider } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';

/** Brings a deactivated part back into the catalogue. */
export async function activatePart(container: Container, part: PartSummary): Promise<PartSummary> {
  const active = { ...part, isActive: true };
  await container.read(partApiProvider).change(active, part, { seesCosts: false, confirm: false });
  return active;
}
