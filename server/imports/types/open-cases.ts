import { type CaseStatus, caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import type { ImportFieldOf } from '#core/codes/imports.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { users } from '#core/db/tables/users.ts';
import { dayOf, instantAt, startOfDay } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { promisedTime } from '#features/cases/data/intake/promised-time.ts';
import { shopCurrency } from '../../money/workplace.ts';
import { numberSeries } from '../../rules/document-numbers.ts';
import { readAmount, readDate, readPhone } from '../values/read-values.ts';
import { codeNamed, RowReader } from '../values/row-reader.ts';
import { ownersOf } from './customers.ts';
import type { Examination, Finding, ImportKind, ImportRow, RowErrors } from './import-kind.ts';
import { deviceCategoriesNamed, type FindNamed, namedIn } from './named-rows.ts';
import { type OpenCase, writeOpenCase } from './write-open-case.ts';

type Field = ImportFieldOf<'open_cases'>;

const required: readonly Field[] = ['customer_name', 'customer_phone', 'reported_problem'];

const MOST_DEVICES = 20;

export const openCasesImport: ImportKind<'open_cases'> = {
  type: 'open_cases',
  table: cases,
  required,
  // One that people have worked on since must not go back to what an old file says of it.
  strategies: ['skip', 'create'],
  together: 'legacy_reference',
  async examine(place, rows) {
    const find = { category: await deviceCategoriesNamed(place), technician: await namedIn(place, users) };
    const read = rows.map(({ values }) => readRepair(values, find, place));
    const imported = await importedReferences(
      place,
      read.flatMap(({ reference }) => reference ?? []),
    );
    const owners = await knownCustomers(
      place,
      read.flatMap(({ phone }) => phone ?? []),
    );
    const findings = new Map<Repair, Finding>();
    const repairs: OpenCase[] = [];
    const numbers = {
      currency: await shopCurrency(place),
      nextReference: numberSeries('case_reference', () => repairs.length),
      nextPayment: numberSeries('payment_number', () => repairs.filter(({ deposit }) => deposit > 0).length),
    };
    // Rows with the same old reference are the devices of one repair.
    const ownKey = new Map(read.map((row, index) => [row, `${index}`]));
    for (const devices of groupBy(read, (row) =>
      row.reference ? `ref ${row.reference}` : ownKey.get(row)!,
    ).values()) {
      const [first] = devices;
      const reference = first!.reference;
      const isDuplicate = reference !== null && imported.has(reference);
      if (isDuplicate && place.strategy === 'skip') {
        const errors: RowErrors = { legacy_reference: ['duplicate'] };
        for (const row of devices) findings.set(row, { outcome: 'skipped', isDuplicate, errors });
        continue;
      }
      for (const { row, phone } of devices) {
        const owner = phone === null ? undefined : owners.get(phone);
        if (owner?.isBlacklisted) row.refuse('customer_phone', 'customer_blacklisted');
        if (devices.length > MOST_DEVICES) row.refuse('legacy_reference', 'too_many_items');
        if (phone !== first!.phone) row.refuse('customer_phone', 'invalid');
      }
      const isWrong = devices.some(({ row }) => row.isWrong);
      for (const row of devices) {
        // The others wait for the one that has to be mended, or the repair would come without it.
        if (isWrong && !row.row.isWrong) row.row.refuse('legacy_reference', 'invalid');
        findings.set(
          row,
          isWrong ? { outcome: 'refused', errors: row.row.errors } : { outcome: 'created', isDuplicate },
        );
      }
      if (isWrong) continue;
      const phone = first!.phone!;
      const customerId = owners.get(phone)?.id ?? place.brought.get(phone);
      const customer = { id: customerId ?? newId(place.now), isNew: !customerId, name: first!.name, phone };
      place.brought.set(phone, customer.id);
      const repair = {
        ...first!.repair,
        customer,
        legacyReference: reference,
        deposit: sumOf(devices, ({ deposit }) => deposit),
        devices: devices.map(({ device }) => device),
      };
      repairs.push(repair);
      findings.set(first!, {
        outcome: 'created',
        isDuplicate,
        write: (writer) => writeOpenCase(writer, repair, numbers),
      });
    }
    return read.map((row) => findings.get(row)!);
  },
};

type Repair = ReturnType<typeof readRepair>;

function readRepair(
  values: ImportRow['values'],
  find: Readonly<Record<'category' | 'technician', FindNamed>>,
  { now, zone }: Examination,
) {
  const row = new RowReader<Field>(values, required);
  const receivedAt = row.read('received_at', (text) => momentOf(text, zone, startOfDay), 'date') ?? now;
  if (dayOf(receivedAt, zone) > dayOf(now, zone)) row.refuse('received_at', 'future');
  return {
    row,
    name: row.text('customer_name', 2, 120) ?? '',
    phone: row.read('customer_phone', readPhone, 'phone'),
    reference: row.text('legacy_reference', 0, 60),
    deposit: row.read('deposit_paid', readAmount, 'money') ?? 0,
    repair: {
      receivedAt: Math.min(receivedAt, now),
      status: row.read('status', readStatus, 'status_not_open') ?? 'pending',
      promisedAt: row.read('promised_at', (text) => momentOf(text, zone, promisedTime), 'date'),
      technicianId: row.read('technician', find.technician, 'unknown'),
      intakeNotes: row.text('notes', 0, 2_000),
    },
    device: {
      categoryId: row.read('category', find.category, 'unknown'),
      brand: row.text('brand', 0, 60) ?? '',
      model: row.text('model', 0, 80) ?? '',
      serial: row.text('serial_imei', 0, 64) ?? '',
      problem: row.text('reported_problem', 2, 1_000) ?? '',
      price: row.read('agreed_price', readAmount, 'money'),
    },
  };
}

/** A day without a time means another moment of it when something came in than when it is promised for. */
function momentOf(text: string, zone: Zone, usual: (day: string, zone: Zone) => number): number | undefined {
  const date = readDate(text);
  if (!date) return undefined;
  return date.time ? instantAt(date.day, date.time, zone) : usual(date.day, zone);
}

const otherStatuses = {
  pending: ['reçu', 'nouveau', 'received', 'new', 'جديد'],
  inspected: ['diagnostiqué', 'diagnosed'],
  waiting_parts: ['attente pièce', 'attente pièces', 'en attente de pièce'],
  in_progress: ['en réparation', 'réparation en cours', 'in repair'],
  completed: ['réparé', 'repaired', 'fini'],
  ready_for_pickup: ['prêt', 'ready', 'à récupérer', 'جاهز'],
} as const;

/** Repairs that are over stay in the old books. */
function readStatus(text: string): CaseStatus | undefined {
  const status = codeNamed(text, caseStatuses, otherStatuses);
  return status && !isClosedStatus(status) ? status : undefined;
}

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

/** The shop's customers by their numbers. */
async function knownCustomers(place: Examination, phones: readonly string[]) {
  const owners = await ownersOf(place, phones);
  const found = await place.tx.all(
    sql`SELECT id, is_blacklisted FROM ${customers} WHERE id IN ${[...new Set(owners.values())]}`,
    pick(customers, 'id', 'isBlacklisted'),
  );
  const byId = new Map(found.map((customer) => [customer.id, customer]));
  return new Map([...owners].map(([phone, id]) => [phone, byId.get(id)!]));
}
