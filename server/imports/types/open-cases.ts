/*
 * Imports repairs that are still open, with one device per row and rows grouped into one repair by
 * their old reference. All rows are read first, so that known references and customers can be
 * looked up together. Each group is then skipped, refused or created as a whole, and the finding
 * of its first row carries the `write` for the entire repair. New customers are shared between
 * groups through `place.brought`, and new repairs collect in `repairs`, from which the number
 * series take their counts.
 */
import { type CaseStatus, caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import type { ImportFieldOf } from '#core/codes/imports.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import { dayOf, instantAt, startOfDay } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { promisedTime } from '#features/cases/data/index.ts';
import { shopCurrency } from '../../money/workplace.ts';
import { numberSeries } from '../../rules/document-numbers.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import { readDate, readPhone } from '../values/read-values.ts';
import { codeNamed, RowReader } from '../values/row-reader.ts';
import { type FindOwner, ownersOf } from './customers.ts';
import type { Examination, Finding, ImportKind, ImportRow, RowErrors } from './import-kind.ts';
import { deviceCategoriesNamed, type FindNamed, namedIn } from './named-rows.ts';
import { type OpenCase, writeOpenCase } from './write-open-case.ts';

type Field = ImportFieldOf<'open_cases'>;

const required: readonly Field[] = ['customer_name', 'customer_phone', 'reported_problem'];

/**
 * The most rows that one old reference may group. With 21 rows, all 21 are refused; the surplus is
 * not split off into a second repair.
 */
const MOST_DEVICES = 20;

export const openCasesImport: ImportKind<'open_cases'> = {
  type: 'open_cases',
  table: cases,
  required,
  amounts: ['deposit_paid', 'agreed_price'],
  // There is no option to update: an old file must not reset a repair that people have worked on since.
  strategies: ['skip', 'create'],
  together: 'legacy_reference',
  async examine(place, rows) {
    const find = { category: await deviceCategoriesNamed(place), technician: await namedIn(place, users) };
    const devices = rows.map((cells) => readDevice(cells, find, place));
    const imported = await importedReferences(
      place,
      devices.flatMap(({ reference }) => reference ?? []),
    );
    const findOwner = await ownersOf(
      place,
      devices.flatMap(({ phone }) => phone ?? []),
    );
    const repairs: OpenCase[] = [];
    // The counts are passed as functions because `repairs` is still empty here and fills up in the
    // loop below. Payment numbers count just the repairs with a deposit: with deposits of 0, 500
    // and 200 the count is 2.
    const numbers = {
      currency: await shopCurrency(place),
      nextReference: numberSeries('case_reference', () => repairs.length),
      nextPayment: numberSeries('payment_number', () => repairs.filter(({ deposit }) => deposit > 0).length),
    };
    const findings = new Map<DeviceRow, Finding>();
    for (const together of repairsOf(devices)) {
      const [first, ...others] = together;
      // Rows without a reference cannot be recognised as imported before. Under `create`, a known
      // reference does not stop the import but marks the findings as duplicates.
      const isDuplicate = imported.has(first.reference ?? '');
      if (isDuplicate && place.strategy === 'skip') {
        const errors: RowErrors = { legacy_reference: ['duplicate'] };
        for (const row of together) findings.set(row, { outcome: 'skipped', isDuplicate, errors });
        continue;
      }
      // Afterwards the rows of the group are either all wrong or all right, so looking at the
      // first one is enough.
      refuseTogether(together, findOwner);
      if (first.row.isWrong) {
        for (const row of together) findings.set(row, { outcome: 'refused', errors: row.row.errors });
        continue;
      }
      const phone = first.phone!;
      // An owner in the shop comes first, then a customer promised to an earlier repair of this
      // file. If two repairs share a new phone number, the first makes the id with `isNew` true,
      // and the second reuses it with `isNew` false, which relies on the first being written
      // before it.
      const known = findOwner(phone, first.name)?.id ?? place.brought.get(phone);
      const customer = { id: known ?? newId(place.now), isNew: !known, name: first.name, phone };
      if (!known) place.brought.set(phone, customer.id);
      // Status, dates and technician come from the first row, and those of the other rows are
      // dropped. Deposits are added up: 500 and 200 give 700. Notes are joined line by line, and a
      // note repeated in several rows is kept once.
      const repair = {
        ...first.repair,
        customer,
        legacyReference: first.reference,
        deposit: sumOf(together, ({ deposit }) => deposit),
        intakeNotes:
          [...new Set(together.flatMap(({ repair }) => repair.intakeNotes ?? []))].join('\n') || null,
        devices: together.map(({ device }) => device),
      };
      repairs.push(repair);
      const write = (writer: ImportWriter) => writeOpenCase(writer, repair, numbers);
      findings.set(first, { outcome: 'created', isDuplicate, write });
      for (const row of others) findings.set(row, { outcome: 'created', isDuplicate });
    }
    // Groups may gather rows from distant places in the file, so the findings are put back into
    // the order of the rows.
    return devices.map((row) => findings.get(row)!);
  },
};

const limits = textLimits.device;

type DeviceRow = ReturnType<typeof readDevice>;

/** Rows with the same old reference are devices of one repair. */
function repairsOf(devices: readonly DeviceRow[]): (readonly [DeviceRow, ...DeviceRow[]])[] {
  // A row without a reference is keyed by its position and stays a repair of its own. The `= `
  // keeps the two sorts of key apart: reference `3` gives `= 3`, while the fourth row without one
  // gives `3`.
  const places = new Map(devices.map((device, place) => [device, place]));
  const keyOf = (device: DeviceRow) => (device.reference ? `= ${device.reference}` : `${places.get(device)}`);
  return [...groupBy(devices, keyOf).values()] as [DeviceRow, ...DeviceRow[]][];
}

/**
 * Refuses all rows of a repair if one of them has an error. Otherwise the repair would be created without that device.
 */
function refuseTogether(together: readonly [DeviceRow, ...DeviceRow[]], findOwner: FindOwner): void {
  // The rows of one repair must agree on the phone number, as they share one customer. An
  // unreadable number is null and therefore also differs from a readable one in the first row.
  for (const { row, name, phone } of together) {
    if (phone !== null && findOwner(phone, name)?.isBlacklisted)
      row.refuse('customer_phone', 'customer_blacklisted');
    if (phone !== together[0].phone) row.refuse('customer_phone', 'invalid');
    if (together.length > MOST_DEVICES) row.refuse('legacy_reference', 'too_many_items');
  }
  if (!together.some(({ row }) => row.isWrong)) return;
  // Gives the remaining rows an error of their own. If the second of three rows has a bad date,
  // rows one and three are refused with `invalid` on their reference.
  for (const { row } of together) if (!row.isWrong) row.refuse('legacy_reference', 'invalid');
}

function readDevice(
  cells: ImportRow,
  find: Readonly<Record<'category' | 'technician', FindNamed>>,
  { now, zone }: Examination,
) {
  const row = new RowReader<Field>(cells, required);
  // A row without a date counts as received now. Only a later day is refused; a later time today
  // is accepted and lowered to now by `Math.min` below. At 10:00, an entry for 15:00 today is
  // stored as 10:00.
  const receivedAt = row.read('received_at', (text) => momentOf(text, zone, startOfDay), 'date') ?? now;
  if (dayOf(receivedAt, zone) > dayOf(now, zone)) row.refuse('received_at', 'future');
  return {
    row,
    name: row.text('customer_name', 2, textLimits.customer.name) ?? '',
    phone: row.read('customer_phone', readPhone, 'phone'),
    reference: row.mark('legacy_reference', 0, 60),
    deposit: row.amount('deposit_paid') ?? 0,
    repair: {
      receivedAt: Math.min(receivedAt, now),
      status: row.read('status', readStatus, 'status_not_open') ?? 'pending',
      promisedAt: row.read('promised_at', (text) => momentOf(text, zone, promisedTime), 'date'),
      technicianId: row.read('technician', find.technician, 'unknown'),
      intakeNotes: row.lines('notes', 0, textLimits.intakeNotes),
    },
    device: {
      categoryId: row.read('category', find.category, 'unknown'),
      brand: row.text('brand', 0, limits.brand) ?? '',
      model: row.text('model', 0, limits.model) ?? '',
      serial: row.mark('serial_imei', 0, limits.serial) ?? '',
      problem: row.lines('reported_problem', 2, limits.problem) ?? '',
      price: row.amount('agreed_price'),
    },
  };
}

/**
 * Reads a date and time. `usual` gives the time for a day without one: it differs between when a device came in and
 * when it is promised.
 */
function momentOf(text: string, zone: Zone, usual: (day: string, zone: Zone) => number): number | undefined {
  // Text without a readable date gives undefined, which the callers report as a `date` error. A
  // time written in the file takes precedence over `usual`.
  const date = readDate(text);
  if (!date) return undefined;
  return date.time ? instantAt(date.day, date.time, zone) : usual(date.day, zone);
}

/**
 * Further spellings that shops use for the open statuses, passed to `codeNamed` along with the
 * codes themselves.
 */
const otherStatuses = {
  pending: ['reçu', 'nouveau', 'received', 'new', 'جديد'],
  inspected: ['diagnostiqué', 'diagnosed'],
  waiting_parts: ['attente pièce', 'attente pièces', 'en attente de pièce'],
  in_progress: ['en réparation', 'réparation en cours', 'in repair'],
  completed: ['réparé', 'repaired', 'fini'],
  ready_for_pickup: ['prêt', 'ready', 'à récupérer', 'جاهز'],
} as const;

/** Finished repairs are not imported. */
function readStatus(text: string): CaseStatus | undefined {
  // An unknown word and a closed status both end as undefined, so the row is reported with
  // `status_not_open` instead of falling back to `pending`.
  const status = codeNamed(text, caseStatuses, otherStatuses);
  return status && !isClosedStatus(status) ? status : undefined;
}

/**
 * Returns those of the given references that live repairs of this shop already carry. Repeated
 * references are sent to the query once.
 */
async function importedReferences(
  { tx, tenantId }: Examination,
  references: readonly string[],
): Promise<ReadonlySet<string>> {
  const known = await tx.all(
    sql`SELECT DISTINCT legacy_reference FROM ${cases}
        WHERE legacy_reference IN ${[...new Set(references)]} AND ${liveRowsOf(tenantId)}`,
    { legacyReference: string() },
  );
  return new Set(known.map(({ legacyReference }) => legacyReference));
}
