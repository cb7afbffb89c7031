/*
 * Stores one device with a used and a planned part, reads the repair back through `readBilledCase`
 * and checks which parts `caseFigures` counts. The planned part counts while its device is in work
 * in the present visit, the used one in each case.
 */
import { expect, it } from 'vitest';
import type { PartialRow } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { readBilledCase } from './case-content.ts';
import { caseFigures } from './case-figures.ts';

it.each<[string, number, PartialRow<typeof cases>, PartialRow<typeof caseItems>]>([
  ['that is in work', 5000, { status: 'in_progress' }, {}],
  ['that was handed over', 1000, { status: 'delivered' }, {}],
  ['that was given up', 1000, { status: 'in_progress' }, { decision: 'not_repairable' }],
  ['of an earlier visit', 1000, { status: 'in_progress', currentCycle: 2 }, {}],
])(
  'reckons with what is planned for a device %s, beside what was used: %i',
  async (_, cost, repair, change) => {
    const db = testDatabase();
    await db.run(someRow(cases, { id: 'c', ...repair }));
    const device = { caseId: 'c', cycle: 1, itemIndex: 1, decision: 'accepted' } as const;
    await db.run(someRow(caseItems, { id: 'i', ...device, ...change }));
    // `lineTotal` is 0, so the expected sums must come from the quantity and the prices.
    const part = { caseId: 'c', caseItemId: 'i', cycle: 1, qty: 2, lineTotal: 0 };
    // The used part costs 2 × 500 = 1000 and the planned one 2 × 2000 = 4000, which gives 5000 in
    // the first row and 1000 where the plan drops out. Both sell for double their cost, so the
    // last check can expect `2 * cost` in each row.
    const planned = { state: 'planned', buyPrice: 2000, sellPrice: 4000 } as const;
    const used = { state: 'used', buyPrice: 500, sellPrice: 1000 } as const;
    await db.run(someRow(caseParts, { id: 'planned', ...part, ...planned }));
    await db.run(someRow(caseParts, { id: 'used', ...part, ...used }));
    const { content, terms } = (await readBilledCase(db, { tenantId: 'shop' }, 'c'))!;
    const { devices, total } = caseFigures(content, terms);
    expect(total.costTotal).toBe(cost);
    // The report on margins sets what its parts were sold for against what they cost.
    expect(devices[0]!.figures.partsTotal).toBe(2 * cost);
  },
);
