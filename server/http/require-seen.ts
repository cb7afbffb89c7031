import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { changedFacts } from '#core/seen/changed-meanwhile.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { Refusal } from './refusal.ts';

/**
 * Does nothing that its author saw otherwise: `requireSeen(body, { amount: held.amount })`. A request that doesn't say what
 * they saw is carried out as things stand.
 */
export function requireSeen(body: JsonObject, standing: WireRow): void {
  if (changedFacts(objectOf(body.seen), standing, { given: body }).length === 0) return;
  throw new Refusal(409, 'version_conflict', { meta: { standing } });
}
