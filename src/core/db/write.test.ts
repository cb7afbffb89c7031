/*
 * Pins down what writing accepts and what SQL it yields, without a database: the check for missing
 * or forbidden NULL values, the text and parameters of an update, and the descriptions of rows.
 * Throughout, an absent field and a present null are different things.
 */
import { expect, it } from 'vitest';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { describeRow, describeValues } from './describe.ts';
import { sql } from './sql.ts';
import { branches } from './tables/branches.ts';
import { parts } from './tables/parts.ts';
import { pendingItemSecrets } from './tables/pending-item-secrets.ts';
import { quotes } from './tables/quotes.ts';
import { syncState } from './tables/sync-state.ts';
import { checkIntegrity, type InvalidDataError, insert, update } from './write.ts';

it('refuses a new row with all that it lacks, in the order of its columns', () => {
  const attempt = () => insert(syncState, {} as never);
  expect(attempt).toThrow(
    'Sorry, SyncStateEntriesCompanion(key: Value.absent(), value: Value.absent(), rowid: Value.absent()) cannot be used ' +
      "for that because: \n• key: This value was required, but isn't present\n• value: This value was required, but isn't present\n",
  );
  // The assertion above has already shown that the call throws, so the check in the catch block
  // cannot be skipped unnoticed. `rowid` appears in the message but is no failure.
  try {
    attempt();
  } catch (error) {
    expect(Object.keys((error as InvalidDataError).failures)).toEqual(['key', 'value']);
  }
});

// An update that leaves out `name` is fine, while one that sets it to null is not; `sku` may be
// null. A missing `secretValue` is not reported even with the third argument set.
it('asks of an update only that it writes no NULL where none may be', () => {
  expect(checkIntegrity(parts, { sku: null })).toEqual({});
  expect(Object.keys(checkIntegrity(parts, { name: null, sku: 'x' }))).toEqual(['name']);
  expect(Object.keys(checkIntegrity(pendingItemSecrets, {}, true))).not.toContain('secretValue');
});

it('writes NULL for a present null and leaves an absent field alone', () => {
  // The values of the SET part come before those of the condition, in the order of their
  // placeholders. Nulls are bound like other values.
  const { text, values } = update(quotes, { decidedAt: null, refusalReason: null }, sql`id = ${'q'}`);
  expect(text).toBe('UPDATE "quotes" SET "decided_at" = ?, "refusal_reason" = ? WHERE id = ?');
  expect(values).toEqual([null, null, 'q']);
});

it('describes rows for developers without giving away a secret', () => {
  const secretValue = new LockSecretValue('2580');
  expect(describeValues(pendingItemSecrets, { secretValue, lastError: null })).toContain(
    'secretValue: Value(LockSecretValue([redacted])), attempts: Value.absent(), lastError: Value(null)',
  );
  expect(describeRow(branches, { id: 'b', code: null })).toMatch(/^BranchRow\(id: b, .*code: null, /);
});
