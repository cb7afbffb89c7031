import { textOf } from '#core/data/json-values.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { type Language, type Text, text } from '#core/l10n/text.ts';
import { currencyOf } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { may } from '../accounts/member.ts';
import { asMember } from '../accounts/staff.ts';
import { notifications } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from '../sync/operation.ts';
import { type Notice, notify, staffConcernedBy } from './notify.ts';
import * as texts from './texts.ts';

// For members who did something without knowing of each other. One of them has to settle it.

/**
 * Tells the author of a conflicting change, who has to settle it, and may be using another device by now. Once is enough until
 * they have read it.
 */
export async function tellOfConflict(shop: ShopWriter, { user_id: author, op_id: subject }: PushOperation) {
  const where = { body: texts.conflictWhere, link: { type: 'sync_conflict' } };
  const unread = await countRows(
    shop.tx,
    sql`${notifications} WHERE user_id = ${author} AND read_at IS NULL AND dismissed_at IS NULL
        AND link ->> 'type' = ${where.link.type}`,
  );
  if (unread === 0) await tellAuthor(shop, author, { subject, title: texts.conflict, ...where });
}

export async function tellAuthor(
  shop: ShopWriter,
  author: string,
  notice: Omit<Notice, 'event'>,
): Promise<void> {
  const staff = await staffConcernedBy(shop, 'sync_conflict');
  const them = staff.filter(({ user }) => user.id === author);
  await notify(shop, them, { event: 'sync_conflict', ...notice });
}

/**
 * Two members returned the same payment: one voided its sale, and another had already reversed the payment. The books
 * count it once, so the author must check the cash.
 */
export async function tellOfMoneyReturnedTwice(
  shop: ShopWriter,
  payment: Row<typeof payments>,
  actor: string,
) {
  const sale = payment.saleId && (await shop.read(sales, payment.saleId));
  if (!sale) return;
  await tellAuthor(shop, actor, {
    subject: payment.id,
    title: texts.returnedTwice,
    body: texts.returnedTwiceWhat,
    values: { number: sale.number, amount: amountOf({ ...payment, amount: -payment.amount }) },
    link: { type: 'sale', id: sale.id },
  });
}

/** What was made for somebody whom nobody knows any more, by table. */
const ofNobody: Readonly<Record<string, { readonly type: string; readonly body: Text }>> = {
  [cases.name]: { type: 'case', body: texts.deviceOfNobody },
  [sales.name]: { type: 'sale', body: texts.owedByNobody },
  [quotes.name]: { type: 'quote', body: texts.quoteOfNobody },
};

/**
 * A repair, a debt or a quote was recorded offline for a customer who had been anonymised. Its author is the only one who still
 * knows whose it is.
 */
export async function tellOfForgottenCustomer(
  shop: ShopWriter,
  { op, entity, entity_id: id, user_id: actor, changes }: PushOperation,
): Promise<void> {
  const customer = op === 'create' && (await shop.read(customers, textOf(changes.customer_id) ?? ''));
  if (!customer || customer.anonymizedAt === null) return;
  if (entity === sales.name && customer.balanceCache <= 0) return;
  const { type, body } = ofNobody[entity]!;
  await tellAuthor(shop, actor, {
    subject: id,
    title: texts.forgotten,
    body,
    values: { number: textOf(changes.number) || (textOf(changes.reference) ?? '') },
    link: { type, id },
  });
}

/** The amount as it is written in each language. */
export function amountOf({ amount, currency }: Pick<Row<typeof payments>, 'amount' | 'currency'>): Text {
  const amountIn = (language: Language) =>
    formatMoney(amount, language, currencyOf(currency), { bare: language !== 'ar' });
  return text(amountIn('fr'), amountIn('en'), amountIn('ar'));
}

/**
 * The same used device was sold twice. The seller, or a member who may void the sale, must settle that with the second
 * customer.
 */
export async function tellOfDeviceSoldTwice(
  shop: ShopWriter,
  { entity_id: id, user_id: actor }: PushOperation,
) {
  const line = await shop.read(saleLines, id);
  const device = line?.usedDeviceId && (await shop.read(usedDevices, line.usedDeviceId));
  const sale = line && (await shop.read(sales, line.saleId));
  if (!device || !sale || sale.status !== 'completed' || device.saleLineId === id) return;
  const staff = await staffConcernedBy(shop, 'sync_conflict');
  const to = staff.filter((one) => one.user.id === actor || may(asMember(one, ''), 'sales.void'));
  await notify(shop, to, {
    event: 'sync_conflict',
    subject: id,
    title: texts.soldTwice,
    body: texts.soldTwiceWhat,
    values: { number: sale.number, device: line.name },
    link: { type: 'sale', id: sale.id },
  });
}
