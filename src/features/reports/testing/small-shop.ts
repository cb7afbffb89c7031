/*
 * Fills a test database with repairs, counter sales, payments and stock around February 2026.
 * `smallShop` writes the people and categories first, then `repairs`, `till` and `shelf` add rows
 * that refer to them and to each other by id. Several moments lie within an hour of the month's
 * limits, so a report that uses the wrong limits or the wrong time zone gets other sums. Amounts
 * are stored in hundredths: 10_000 is the 100 of the description below. Changing a row here
 * changes the figures that can be worked out from it.
 */
import type { Database } from '#core/db/database.ts';
import type { PartialRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { DAY } from '#core/time/durations.ts';
import { customPeriod } from '#core/time/period.ts';

/**
 * Rows lie close to both sides of its end: one visit closes on 02-28 at 23:30, another on 03-01 at
 * 00:30.
 */
export const february = customPeriod('2026-02-01', '2026-02-28');

/** A moment in the shop's time zone: `at('02-28 23:30')`. */
export function at(moment: string): number {
  // The fixed offset makes the result independent of the zone of the machine that runs the tests.
  // The example becomes 2026-02-28T23:30:00+01:00, which is 22:30 in UTC. The year is fixed too,
  // so only moments in 2026 can be written this way.
  return Date.parse(`2026-${moment.replace(' ', 'T')}:00+01:00`);
}

/**
 * `at` knows only 2026, so the days are subtracted: this is 2 January 2025 at 09:00.
 */
export const lastYear = at('01-02 09:00') - 365 * DAY;

/** The morning after the month of the reports. */
export const now = at('03-01 09:00');

/**
 * A shop in a February that somebody can work out by hand:
 *
 *     phone    Karim    screen 100, of which the part 40 (cost 25)      back on the 10th
 *              Lina     came back under warranty, a part of 10 given    back on the last night at 23:30
 *     tablet   Karim    60 agreed, 75 in the end, 5 to another shop     back on the 12th
 *     laptop   nobody   refused, 5 for the diagnosis                    back on the 14th
 *     phone    Karim    30, delivered half an hour into March
 *     phone    Lina     20, ready since 10 February, nothing paid
 *     a sample, as large as all others
 *
 * At the counter one sale of 20 (cost 12), one that was voided, and one to a sample customer.
 */
export async function smallShop(): Promise<Database> {
  const db = testDatabase();
  await db.batch([
    someRow(users, { id: 'karim', name: 'Karim', commissionPercent: 10 }),
    someRow(users, { id: 'lina', name: 'Lina' }),
    ...['phone', 'tablet', 'laptop'].map((id) => someRow(deviceCategories, { id, name: id })),
    someRow(partCategories, { id: 'screens', name: '{"fr":"Écrans"}' }),
    someRow(customers, { id: 'amel', name: 'Amel', primaryPhone: '+213550000001' }),
  ]);
  // Marks these ids as samples. The customer `sample` gets no row here and appears only on the
  // sale `tried`, while the part of that name is added in `shelf`.
  await writeState(db, 'onboarding.sample_ids', '{"customers":["sample"],"parts":["sample"]}');
  await repairs(db);
  await till(db);
  await shelf(db);
  return db;
}

/**
 * One stay of a device in the shop. It becomes one cycle and one item, which share its id.
 */
interface Visit {
  readonly id: string;
  readonly technicianId?: string;
  readonly opened: string;
  /**
   * Left out while the device is still in the shop. The outcome is then not written either.
   */
  readonly closed?: string;
  readonly outcome?: 'delivered' | 'returned_unrepaired';
  /**
   * Further columns for the cycle row. They are spread last, so they win over the values worked
   * out in `repair`, as those of `device` do for the item.
   */
  readonly cycle?: PartialRow<typeof caseCycles>;
  readonly device: PartialRow<typeof caseItems>;
  /** Each status with the time when it began. */
  readonly moves?: readonly (readonly [PartialRow<typeof caseStatusHistory>['toStatus'], string])[];
}

/**
 * Writes one case with its visits, oldest first; at least one is needed. The first visit gives the
 * case its id, reference and date of receipt, the last one its technician and its end. With the
 * visits `screen` and `again`, the case is `screen`, its current cycle is number 2 with the id
 * `again`, and it belongs to Lina.
 */
async function repair(db: Database, repair: PartialRow<typeof cases>, visits: readonly Visit[]) {
  const last = visits.at(-1)!;
  const caseId = visits[0]!.id;
  const shared = { customerId: 'amel', reference: `MNT-${caseId}`, receivedAt: at(visits[0]!.opened) };
  const current = {
    currentCycle: visits.length,
    currentCycleId: last.id,
    technicianId: last.technicianId ?? null,
  };
  // Without a closing time this is undefined, and spreading it adds nothing. The status then has
  // to come from `repair`, as it does for `waiting`.
  const closing = last.closed && { closedAt: at(last.closed), status: last.outcome ?? 'delivered' };
  // `repair` comes last, so what the caller gives wins over what was worked out from the visits.
  await db.run(someRow(cases, { id: caseId, ...shared, ...current, ...closing, ...repair }));
  for (const [index, visit] of visits.entries()) {
    const {
      id,
      technicianId = null,
      opened,
      closed,
      outcome = 'delivered',
      cycle,
      device,
      moves = [],
    } = visit;
    // The decision is dated to the opening of the visit, even where `moves` has a later time: the
    // tablet opens at 09:00 and is accepted at 10:00 in its history. A device without a decision
    // gets null.
    const decisionAt = device.decision ? at(opened) : null;
    const ended = closed ? { closedAt: at(closed), outcome } : {};
    const period = { number: index + 1, openedAt: at(opened), technicianId, ...ended };
    // History ids are numbered by place, so the seven moves of `screen` run from `screen-0` to
    // `screen-6`.
    await db.batch([
      someRow(caseCycles, { id, caseId, ...period, ...cycle }),
      someRow(caseItems, { id, caseId, caseCycleId: id, itemIndex: 1, decisionAt, ...device }),
      ...moves.map(([toStatus, moment], place) =>
        someRow(caseStatusHistory, {
          id: `${id}-${place}`,
          caseId,
          caseCycleId: id,
          toStatus,
          occurredAt: at(moment),
        }),
      ),
    ]);
  }
}

async function repairs(db: Database) {
  const accepted = { decision: 'accepted' } as const;
  // Parts of 40 and labour of 60 make the price of 100. The only cost is the 25 for the parts,
  // which leaves 75.
  const screen = { partsTotal: 4_000, partsCost: 2_500, costTotal: 2_500, laborPrice: 6_000 };
  // Two visits of one case. The first bears all the money; the second is free for the customer and
  // costs the shop 10. In its history the first is in progress for 2 hours on the 6th and 3 hours
  // on the 8th, with 48 hours of waiting for parts between them. It is completed 43 hours before
  // it is delivered.
  await repair(db, { billedTotal: 10_000, paidTotal: 10_000 }, [
    {
      id: 'screen',
      technicianId: 'karim',
      opened: '02-05 10:00',
      closed: '02-10 10:00',
      cycle: { billedTotal: 10_000 },
      device: {
        ...accepted,
        ...screen,
        deviceCategoryId: 'phone',
        agreedPrice: 10_000,
        actualPrice: 10_000,
        billableAmount: 10_000,
      },
      moves: [
        ['pending', '02-05 10:00'],
        ['quote_accepted', '02-05 12:00'],
        ['in_progress', '02-06 10:00'],
        ['waiting_parts', '02-06 12:00'],
        ['in_progress', '02-08 12:00'],
        ['completed', '02-08 15:00'],
        ['delivered', '02-10 10:00'],
      ],
    },
    {
      id: 'again',
      technicianId: 'lina',
      opened: '02-20 10:00',
      closed: '02-28 23:30',
      cycle: { reason: 'repair_failed', isWarranty: true, laborFree: true },
      device: {
        ...accepted,
        laborFree: true,
        deviceCategoryId: 'phone',
        laborPrice: 3_000,
        agreedPrice: 0,
        partsCost: 1_000,
        costTotal: 1_000,
      },
    },
  ]);
  // The ids match those that `repair` gives to the case and its item further down. The quote
  // begins at 50.
  await db.run(
    someRow(quoteVersions, { id: 'q1', caseId: 'tablet', caseItemId: 'tablet', version: 1, amount: 5_000 }),
  );
  // The second version raises the quote to 60, which is the agreed price of the tablet.
  await db.run(
    someRow(quoteVersions, { id: 'q2', caseId: 'tablet', caseItemId: 'tablet', version: 2, amount: 6_000 }),
  );
  // The final price of 75 is 15 above what was agreed. With 5 paid to another shop, 70 remain.
  await repair(db, { billedTotal: 7_500, paidTotal: 7_500 }, [
    {
      id: 'tablet',
      technicianId: 'karim',
      opened: '02-11 09:00',
      closed: '02-12 09:00',
      device: {
        ...accepted,
        deviceCategoryId: 'tablet',
        laborPrice: 7_500,
        externalCost: 500,
        costTotal: 500,
        agreedPrice: 6_000,
        actualPrice: 7_500,
        billableAmount: 7_500,
      },
      moves: [
        ['pending', '02-11 09:00'],
        ['quote_accepted', '02-11 10:00'],
      ],
    },
  ]);
  // The quote is refused, yet 5 are billed. No technician is named, so that column is null, and
  // the case takes `returned_unrepaired` as its status from the outcome.
  await repair(db, { billedTotal: 500, paidTotal: 500 }, [
    {
      id: 'laptop',
      opened: '02-13 09:00',
      closed: '02-14 09:00',
      outcome: 'returned_unrepaired',
      device: { deviceCategoryId: 'laptop', decision: 'refused', billableAmount: 500 },
      moves: [
        ['pending', '02-13 09:00'],
        ['quote_refused', '02-13 12:00'],
      ],
    },
  ]);
  const phone = { ...accepted, deviceCategoryId: 'phone' };
  // Opens one hour before February and closes half an hour after it, so neither end falls in the
  // month. In UTC the closing would still be on 28 February at 23:30.
  await repair(db, { billedTotal: 3_000, paidTotal: 3_000 }, [
    {
      id: 'march',
      technicianId: 'karim',
      opened: '01-31 23:00',
      closed: '03-01 00:30',
      device: { ...phone, agreedPrice: 3_000, actualPrice: 3_000, billableAmount: 3_000 },
    },
  ]);
  // The visit has no closing time, so status and `readyAt` are given here. At `now` the device has
  // been ready for exactly 19 days, and the full 20 are still owed.
  await repair(
    db,
    { status: 'ready_for_pickup', readyAt: at('02-10 09:00'), billedTotal: 2_000, balance: 2_000 },
    [
      {
        id: 'waiting',
        technicianId: 'lina',
        opened: '01-20 09:00',
        device: { ...phone, billableAmount: 2_000 },
      },
    ],
  );
  // The dates lie in the middle of the month, so only `isDemo` tells this case apart. Counting it
  // would add 200 to what was billed, set a price of 200 against an agreed 0.01, and add a refused
  // quote to the history.
  await repair(db, { isDemo: true, billedTotal: 20_000 }, [
    {
      id: 'demo',
      technicianId: 'karim',
      opened: '02-05 10:00',
      closed: '02-10 10:00',
      device: { ...phone, agreedPrice: 1, actualPrice: 20_000, billableAmount: 20_000 },
      moves: [
        ['pending', '02-05 10:00'],
        ['quote_refused', '02-05 12:00'],
      ],
    },
  ]);
}

async function till(db: Database) {
  // Shared by the three sales, 15 minutes before the month ends. Each sale that is wrongly counted
  // adds 20 to the takings and 8 to the margin.
  const sale = { soldAt: at('02-28 23:45'), total: 2_000, costTotal: 1_200, margin: 800 };
  // Spread ahead of the other columns in each payment, so a row can replace the type or the time.
  const paid = { method: 'cash', type: 'final', receivedAt: at('02-10 10:00') } as const;
  // The payments of `screen` come to 120 - 120 + 100 = 100, those of `tablet` to 80 - 5 = 75, and
  // those of the voided sale to 0. With 5 for the laptop and 20 for the cable, February brings in
  // 200. The 30 for `march` arrive after the month, and the 200 for `demo` belong to a sample.
  await db.batch([
    someRow(sales, { id: 'cable', ...sale }),
    someRow(sales, { id: 'voided', ...sale, status: 'voided' }),
    someRow(sales, { id: 'tried', ...sale, customerId: 'sample' }),
    // An amount of 120 was typed instead of 100, and then corrected.
    someRow(payments, { id: 'p1', ...paid, caseId: 'screen', amount: 12_000, isReversed: true }),
    someRow(payments, { id: 'p2', ...paid, caseId: 'screen', amount: -12_000, type: 'reversal' }),
    someRow(payments, { id: 'p3', ...paid, caseId: 'screen', amount: 10_000 }),
    someRow(payments, { id: 'p4', ...paid, caseId: 'tablet', amount: 8_000 }),
    someRow(payments, { id: 'p5', ...paid, caseId: 'tablet', amount: -500, type: 'refund' }),
    someRow(payments, { id: 'p6', ...paid, caseId: 'laptop', amount: 500 }),
    someRow(payments, { id: 'p7', ...paid, saleId: 'cable', amount: 2_000, receivedAt: sale.soldAt }),
    someRow(payments, { id: 'p8', ...paid, saleId: 'voided', amount: 2_000, receivedAt: sale.soldAt }),
    someRow(payments, {
      id: 'p9',
      ...paid,
      saleId: 'voided',
      amount: -2_000,
      receivedAt: sale.soldAt,
      type: 'reversal',
    }),
    someRow(payments, { id: 'p10', ...paid, caseId: 'march', amount: 3_000, receivedAt: at('03-01 00:30') }),
    someRow(payments, { id: 'p11', ...paid, caseId: 'demo', amount: 20_000 }),
  ]);
}

async function shelf(db: Database) {
  // `avgCost` is null, so `buyPrice` is the only cost that these parts carry.
  const screens = { partCategoryId: 'screens', buyPrice: 2_500, avgCost: null, sellPrice: 4_000 };
  // `qty` has a sign: pieces that come in are positive, pieces that go out negative.
  const moved = (
    id: string,
    partId: string,
    moment: string,
    qty: number,
    type: 'initial' | 'case_use' | 'sale',
  ) => someRow(stockMovements, { id, partId, type, qty, unitCost: 2_500, occurredAt: at(moment) });
  // Each part is a case of its own. The movements of `a12` give 6 - 1 - 1 - 1 = 3, exactly its
  // alert threshold, but 4 at the end of February, as the last piece leaves at 00:15 in March.
  // `old` has not moved since January 2025, `cable` was sold below zero, and `service` is not
  // tracked. The 50 pieces of `sample` would stand out in any stock value that counts them.
  await db.batch([
    someRow(parts, {
      ...screens,
      id: 'a12',
      name: 'A12',
      qtyCache: 3,
      alertThreshold: 3,
      lastMovementAt: at('02-28 23:30'),
    }),
    someRow(parts, {
      ...screens,
      id: 'old',
      name: 'Old',
      qtyCache: 2,
      lastMovementAt: lastYear,
    }),
    someRow(parts, {
      id: 'cable',
      name: 'Cable',
      buyPrice: 1_200,
      sellPrice: 2_000,
      qtyCache: -1,
      lastMovementAt: at('02-28 23:45'),
    }),
    someRow(parts, { ...screens, id: 'sample', qtyCache: 50 }),
    someRow(parts, { ...screens, id: 'service', trackStock: false, qtyCache: 0 }),
    moved('m1', 'a12', '01-15 09:00', 6, 'initial'),
    moved('m2', 'a12', '02-06 12:00', -1, 'case_use'),
    moved('m3', 'a12', '02-28 23:30', -1, 'case_use'),
    moved('m4', 'a12', '03-01 00:15', -1, 'case_use'),
    moved('m5', 'cable', '02-28 23:45', -1, 'sale'),
    moved('m6', 'sample', '02-10 09:00', -9, 'case_use'),
  ]);
}
