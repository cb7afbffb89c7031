import { beforeEach, expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import type { Database } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { someDiscount, someLine, someQuote, someRules } from '../../testing/some-quote.ts';
import { draftOfQuote } from '../draft/draft-of-quote.ts';
import { partLine, type QuoteDraft } from '../draft/quote-draft.ts';
import { readQuoteDetail } from '../read/quote-detail.ts';
import { duplicateQuote } from './duplicate-quote.ts';
import { answerQuote, cancelQuote, sendQuote } from './move-quote.ts';
import { changeQuote, createQuote } from './save-quote.ts';

let db: Database;
let writer: SyncWriter;
const cable = { id: 'cable', name: 'Câble', sellPrice: 50_000, buyPrice: 20_000 };

beforeEach(async () => {
  ({ db, writer } = testWriter({ now: Date.UTC(2026, 2, 2) }));
  await db.batch([someRow(customers, { id: 'amel', name: 'Amel' }), someRow(parts, cable)]);
});

const rules = someRules();
const create = (draft: QuoteDraft) => writer.transaction(createQuote, draft, rules);
const read = async (id: string, viewer = someViewer()) => (await readQuoteDetail(db, viewer, id))!;

/** Somebody opens the quote, changes it and saves. */
async function edit(
  id: string,
  change: (draft: QuoteDraft) => Partial<QuoteDraft>,
  { viewer = someViewer(), by = rules } = {},
): Promise<void> {
  const before = draftOfQuote(await read(id, viewer));
  await writer.transaction(changeQuote, { before, draft: { ...before, ...change(before) } }, by);
}

const priced = (unitPrice: number) => (quote: QuoteDraft) => ({
  counterLines: [{ ...quote.counterLines[0]!, unitPrice }],
});

const withoutPrices = someRules(
  {},
  { permissions: new Set(permissions.filter((right) => right !== 'cases.set_price')) },
);

async function soldPart(): Promise<QuoteDraft> {
  const part = (await readRow(db, parts, 'shop', 'cable'))!;
  return someQuote({ counterLines: [partLine(part, 'retail', 'DZD')] });
}

it('writes a quote once, with what it comes to, and finds it as it was written', async () => {
  const draft = {
    ...(await soldPart()),
    customerId: 'amel',
    discount: someDiscount({ discountPercentBp: 1000 }),
  };
  await create(draft);
  await create(draft);
  expect(await read(draft.id)).toMatchObject({
    number: 'DEV-00-000001',
    customerName: 'Amel',
    status: 'draft',
    subtotal: 550_000,
    discountAmount: 55_000,
    total: 495_000,
    costTotal: 20_000,
    margin: 475_000,
    deviceCount: 1,
    devices: [{ subtotal: 500_000, lines: [{ name: 'Écran', lineTotal: 400_000 }] }],
    counterLines: [{ name: 'Câble', unitCost: 20_000, priceOverridden: false }],
  });
  expect(draftOfQuote(await read(draft.id))).toMatchObject({
    discount: draft.discount,
    customerName: 'Amel',
  });
});

it('follows the name and number of its customer until they have answered', async () => {
  const given = { customerName: 'Amel', customerPhone: '+213555000001' };
  const draft = { ...someQuote(), ...given, customerId: 'amel' };
  await create(draft);
  await db.run(sql`UPDATE ${customers} SET name = 'Amal', primary_phone = '+213555000002'`);
  await edit(draft.id, () => ({ note: 'Urgent' }));
  expect(await read(draft.id)).toMatchObject({ customerName: 'Amal', customerPhone: '+213555000002' });
  const answer = { quoteId: draft.id, isAccepted: true, channel: 'call', today: '2026-03-02' } as const;
  await writer.transaction(answerQuote, answer);
  expect(await read(draft.id)).toMatchObject(given);
});

it('leaves the costs alone that whoever edits a quote may not see', async () => {
  const draft = await soldPart();
  await create(draft);
  await db.run(sql`UPDATE ${parts} SET buy_price = 30000`);
  const viewer = someViewer({ seesCosts: false });
  await edit(draft.id, ({ counterLines: [line] }) => ({ counterLines: [{ ...line!, qty: 3 }] }), { viewer });
  expect(await read(draft.id)).toMatchObject({ costTotal: 60_000, counterLines: [{ unitCost: 20_000 }] });
});

it('counts each change of a quote that the customer has, and none where nothing was changed', async () => {
  const draft = someQuote();
  await create(draft);
  await edit(draft.id, () => ({ note: 'Garantie 3 mois' }));
  await writer.transaction(sendQuote, draft.id);
  await edit(draft.id, () => ({ note: 'Garantie 3 mois ' }));
  expect(await read(draft.id)).toMatchObject({ status: 'sent', revision: 1 });
  // Only a line changes. The quote's row is sent all the same, to tell the server of the new revision.
  await edit(draft.id, () => ({ counterLines: [someLine({ name: 'Coque' })] }));
  expect(await read(draft.id)).toMatchObject({ revision: 2, counterLines: [{ name: 'Coque' }] });
  const sent = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq DESC LIMIT 2`, outboxOps);
  expect(sent.map(({ entity, op }) => `${op} ${entity}`)).toEqual(['create quote_lines', 'update quotes']);
});

it('keeps what others have made of a quote meanwhile, but not where it is no longer open', async () => {
  const draft = someQuote({ counterLines: [someLine({ name: 'Coque' }), someLine({ name: 'Verre' })] });
  await create(draft);
  const before = draftOfQuote(await read(draft.id));
  await edit(draft.id, ({ counterLines }) => ({ note: 'Rappeler', counterLines: counterLines.slice(1) }));
  const mine = { ...before, internalNote: 'Urgent' };
  await writer.transaction(changeQuote, { before, draft: mine }, rules);
  expect(await read(draft.id)).toMatchObject({
    note: 'Rappeler',
    internalNote: 'Urgent',
    counterLines: [{ name: 'Verre', lineIndex: 1 }],
  });
  await writer.transaction(cancelQuote, { quoteId: draft.id, reason: 'erreur' });
  const late = writer.transaction(changeQuote, { before, draft: { ...mine, note: 'x' } }, rules);
  await expect(late).rejects.toThrow('QuoteRefused(readOnly)');
});

it('remembers that somebody has set a price, which others may not change, until it is the usual one again', async () => {
  const draft = await soldPart();
  await create(draft);
  await edit(draft.id, priced(45_000));
  await edit(draft.id, () => ({ note: 'Rappeler' }));
  expect((await read(draft.id)).counterLines).toMatchObject([{ unitPrice: 45_000, priceOverridden: true }]);
  await expect(edit(draft.id, priced(10_000), { by: withoutPrices })).rejects.toThrow(
    'QuoteInvalid(counterLines.0.unitPrice)',
  );
  await edit(draft.id, priced(50_000));
  expect((await read(draft.id)).counterLines).toMatchObject([{ priceOverridden: false }]);
});

it('offers parts priced by a margin for whole dinars, as the counter asks them', async () => {
  await db.run(sql`UPDATE ${parts} SET sell_price = 10430`);
  const draft = await soldPart();
  await create({ ...draft, devices: [], counterLines: [{ ...draft.counterLines[0]!, qty: 100 }] });
  const copy = { id: 'copy', quoteId: draft.id, keepsPrices: false };
  const line = { unitPrice: 10_500, lineTotal: 1_050_000, priceOverridden: false };
  for (const id of [draft.id, await writer.transaction(duplicateQuote, copy, rules)])
    expect((await read(id)).counterLines).toMatchObject([line]);
});

it('asks everybody for the price of a part that has none yet, and keeps it in a copy', async () => {
  await db.run(sql`UPDATE ${parts} SET sell_price = 0`);
  const draft = await soldPart();
  await expect(create(draft)).rejects.toThrow('QuoteInvalid(counterLines.0.unitPrice)');
  await create({ ...draft, counterLines: [{ ...draft.counterLines[0]!, unitPrice: 5000 }] });
  await edit(draft.id, priced(50_000), { by: withoutPrices });
  const copy = { id: 'copy', quoteId: draft.id, keepsPrices: false };
  await writer.transaction(duplicateQuote, copy, rules);
  expect((await read('copy')).counterLines).toMatchObject([{ unitPrice: 50_000 }]);
});

it("makes a new draft of a quote at today's prices, or at those that were offered", async () => {
  const draft = await soldPart();
  const [line] = draft.counterLines;
  const counterLines = [line!, { ...line!, id: 'free', discountAmount: 50_000 }];
  await create({ ...draft, devices: [], counterLines, discount: someDiscount({ discountAmount: 45_000 }) });
  const { total } = await read(draft.id);
  const answer = { quoteId: draft.id, isAccepted: false, channel: 'call', today: rules.today } as const;
  await expect(writer.transaction(answerQuote, { ...answer, seen: { total: total + 100 } })).rejects.toThrow(
    'ChangedMeanwhile(total)',
  );
  await writer.transaction(answerQuote, { ...answer, seen: { total } });
  await db.run(sql`UPDATE ${parts} SET sell_price = 40000`);
  const again = async (id: string, keepsPrices: boolean) =>
    read(await writer.transaction(duplicateQuote, { id, quoteId: draft.id, keepsPrices }, rules));
  expect(await again('today', false)).toMatchObject({
    status: 'draft',
    refusalReason: null,
    discountAmount: 40_000,
    total: 0,
    counterLines: [
      { unitPrice: 40_000, discountAmount: 0, unitCost: 20_000, priceOverridden: false },
      { unitPrice: 40_000, discountAmount: 40_000 },
    ],
  });
  expect((await again('then', true)).counterLines[0]).toMatchObject({
    unitPrice: 50_000,
    priceOverridden: true,
  });
  await db.run(sql`UPDATE ${parts} SET is_active = 0`);
  expect((await again('gone', false)).counterLines[0]).toMatchObject({
    kind: 'free',
    partId: null,
    name: 'Câble',
    unitPrice: 50_000,
    unitCost: 20_000,
  });
  expect(await db.all(sql`SELECT id FROM ${quoteLines}`, {})).toHaveLength(8);
  expect((await readRow(db, quotes, 'shop', 'gone'))?.sourceQuoteId).toBe(draft.id);
});
