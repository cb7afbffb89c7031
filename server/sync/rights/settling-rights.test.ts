/*
 * Compares two sets of rules that must agree: who may write a change, and who may settle the same
 * change of a colleague. `taken` flattens the writing rights into single changes, and the test
 * then tries the permissions on each of them.
 */
import { expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import { groupBy } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { maySettle } from '#core/sync/issues/rights-to-settle.ts';
import { caseTransitionTable } from '#features/cases/data/workflow/case-transitions.ts';
import { writingRights } from '../writing-rights.ts';
import type { Who, WritingRight } from './asked.ts';

interface Taken {
  readonly entity: string;
  readonly op: string;
  readonly changes: JsonObject;
  readonly who: Who;
}

/** Each kind of change that the shop takes from devices, with those it takes it from. */
const taken = [...writingRights].flatMap(([entity, rights]) =>
  Object.entries(rights).flatMap(([op, right]): Taken[] => {
    const { who } = (typeof right === 'object' && 'who' in right ? right : { who: right }) as WritingRight;
    // A plain `who` doesn't depend on the values written, so one entry without changes is enough.
    if (typeof who === 'string' || !('kind' in who)) return [{ entity, op, changes: {}, who }];
    const { kind } = who;
    const byCode: Readonly<Record<string, Who>> = who.rights;
    return typeof kind === 'string'
      ? Object.entries(byCode).map(([code, those]) => ({ entity, op, changes: { [kind]: code }, who: those }))
      : caseTransitionTable.map(({ to, command }) => ({
          entity,
          op,
          changes: { status: to },
          who: byCode[command]!,
        }));
  }),
);

it('takes from whoever may settle a change of a colleague the same change of their own', () => {
  // Several commands can lead to the same status, and the change alone doesn't tell them apart.
  // Their rights are therefore taken together.
  const alike = groupBy(taken, ({ entity, op, changes }) => JSON.stringify([entity, op, changes]));
  const wrong = [...alike].flatMap(([what, ways]) => {
    const who = ways.flatMap((way) => way.who);
    if (who.includes('everybody') || who.includes('nobody')) return [];
    // Each permission is tried alone. The first way is enough, as all in a group share entity,
    // operation and changes.
    const settling = permissions.filter((right) => maySettle(new Set([right]), { ...ways[0]!, meta: null }));
    // `every` is true for an empty list, so a change that no single permission can settle has to
    // be caught by the length.
    const isRight = settling.length > 0 && settling.every((right) => who.includes(right));
    return isRight ? [] : [`${what}: ${settling}, not ${who}`];
  });
  expect(wrong).toEqual([]);
});
