import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { owner } from '../testing/history.ts';
import { openCounter } from '../testing/open-counter.ts';
import { pullPage } from './pull.ts';

it('never leaves a device with half of a repair, wherever the line breaks', async () => {
  const { act, all, stock, server } = await openCounter();
  for (const phone of ['+213550123456', '+213550123457', '+213550123458']) {
    const devices = [{ problem: 'Écran' }, { problem: 'Batterie' }];
    const intake = { id: newId(), customer: { name: 'Amine', phone }, devices, priority: 'normal' } as const;
    await act((tx) => saveIntake(tx, intake, { currency: 'DZD', isOffline: false }));
  }
  const items = await all(caseItems);
  // What changed later comes later.
  await stock(async (shop) => {
    for (const { id } of items) await shop.update(caseItems, id, { diagnosis: 'Oxydé' });
  });
  const known = { cases: new Set(), items: new Set() };
  let since: string | undefined;
  for (let more = true; more; ) {
    const {
      changes,
      next_cursor: next,
      has_more: hasMore,
    } = await pullPage(server.database, owner, { since, limit: 2 });
    for (const { id } of changes.cases ?? []) known.cases.add(id);
    for (const { id } of changes.case_items ?? []) known.items.add(id);
    expect(known.items.size).toBe(2 * known.cases.size);
    [since, more] = [next, hasMore];
  }
  expect(known.items.size).toBe(6);
});
