import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { changedFacts } from '#core/seen/changed-meanwhile.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { Refusal } from './refusal.ts';

/**
 * Refuses a request if what its author saw has changed in the meantime: `requireSeen(body, { amount: held.amount })`. A
 * request that does not say what they saw is carried out.
 */
export function requireSeen(body: JsonObject, standing: WireRow): void {
  if (changedFacts(objectOf(body.seen), standing, { given: body }).length === 0) return;
  throw new Refusal(409, 'version_conflict', { meta: { standing } });
}
