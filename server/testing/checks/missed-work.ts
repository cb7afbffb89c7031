import { groupBy } from '#core/data/group-by.ts';
import { readList } from '#core/data/json.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Database, Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type SyncedTable } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { customerColumns } from '../../customers/customer-columns.ts';
import type { Diary, Note } from '../diary.ts';
import { isBegunAnew, isGoneOnceReopened } from '../implied-values.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/** Two changes that are this close in time count as simultaneous. */
const AT_ONCE_MS = 1000;

type Values = Readonly<Record<string, unknown>>;

/** Everything that was done to one row. A refused change may or may not have stayed. */
interface RowStory {
  readonly notes: readonly Note[];
  readonly isRefused: (note: Note) => boolean;
  /** Whether a member's clock never changed. Otherwise nobody can tell which change was later. */
  readonly isSteady: (userId: string) => boolean;
  /** Whether a member's lost device has turned up again, beside the one that was restored from its backup. */
  readonly isDouble: (userId: string) => boolean;
  /** Whether it is a customer into whom another was merged. */
  readonly tookIn: boolean;
  /** What was billed for the visits of a repair, as JSON. */
  readonly bills: string;
}

/** Changes that are missing in the end, although nobody told their authors that they were refused. */
export async function missedWork(
  server: Database,
  devices: readonly SimulatedDevice[],
  { notes: written, decisions }: Diary,
): Promise<string[]> {
  const merged = await mergedCustomers(server);
  const survivors = new Set(merged.values());
  const notes = written.map((note) => ({
    ...note,
    values: ofThoseWhoStayed(merged, note.values),
    before: ofThoseWhoStayed(merged, note.before),
  }));
  const refused = new Map<string, ReadonlySet<string>>();
  for (const device of devices) {
    const { userId } = device.member;
    refused.set(userId, new Set([...(refused.get(userId) ?? []), ...(await device.refusedRows())]));
  }
  const steady = devices.filter(({ isSteady }) => isSteady).map(({ member }) => member.userId);
  const deletions = notes.filter(({ did }) => did === 'delete');
  const deleted = new Set([...deletions.map(({ id }) => id), ...merged.keys()]);
  const faults: string[] = [];
  const rows = await readRows(server, new Set(notes.map(({ table }) => table)));
  // A customer's second row with the same number is removed: an import or a colleague may have added the first, which somebody can
  // delete later.
  const ofNumbers = [...rows.values()].filter(
    ({ id, phone, deletedAt }) => phone && (deletedAt === null || deleted.has(String(id))),
  );
  const numbersLeft = new Set(ofNumbers.map(numberOfCustomer));
  const takenBack = new Set(
    [...rows.values()].filter(({ deletedAt }) => deletedAt === null).map((row) => row.reversedPaymentId),
  );
  const billed = groupBy([...rows.values()], ({ caseId }) => String(caseId));
  for (const [id, own] of groupBy(notes, (note) => note.id)) {
    const story: RowStory = {
      notes: own,
      isRefused: ({ userId, at }) =>
        refused.get(userId)!.has(id) ||
        decisions.some((decision) => decision.id === id && decision.userId === userId && decision.at >= at),
      isSteady: (userId) => steady.includes(userId),
      isDouble: (userId) => devices.filter(({ member }) => member.userId === userId).length > 1,
      tookIn: survivors.has(id),
      bills: (billed.get(id) ?? []).map(({ bill }) => bill ?? '').join(),
    };
    // A row can disappear with the row that it belongs to. A payment that two members returned counts once.
    const mayBeGone = story.notes.some(
      ({ values }) =>
        (values.phone && numbersLeft.has(numberOfCustomer(values))) ||
        [id, ...Object.values(values)].some((named) => deleted.has(String(named))) ||
        (values.reversedPaymentId && takenBack.has(values.reversedPaymentId)),
    );
    const { table } = own[0]!;
    const fault = faultOf(table, rows.get(id), mayBeGone, story);
    if (fault) faults.push(`${table.name} ${id}: ${fault}`);
  }
  return faults;
}

const numberOfCustomer = ({ customerId, phone }: Values) => `${customerId} ${phone}`;

function faultOf(
  table: SyncedTable,
  row: Values | undefined,
  mayBeGone: boolean,
  story: RowStory,
): string | undefined {
  const standing = story.notes.filter((note) => !story.isRefused(note));
  const isGone = !row || row.deletedAt !== null;
  if (isGone) return !mayBeGone && standing.some(({ did }) => did === 'create') ? 'is gone' : undefined;
  // A deleted draft comes back when a colleague has sent it, or noted its customer's answer.
  const isWithCustomer =
    table === quotes &&
    story.notes.some(
      (note) =>
        ['sent', 'decision'].includes(String(note.meta?.action)) &&
        (!story.isRefused(note) || note.values.status === row.status),
    );
  if (!isWithCustomer && standing.some(({ did }) => did === 'delete')) return 'is still there';
  // What a colleague wrote for the visit before goes when the repair is reopened, also if that was done earlier elsewhere.
  const isEmptied = (field: string) =>
    isBegunAnew(field, row[field]) && Number(row.currentCycle) > 1 && isGoneOnceReopened(table, field);
  // What was noted about the other one, such as a warning, counts for both from then on.
  const isUnited = (field: string) =>
    story.tookIn &&
    customerColumns[field as keyof typeof customerColumns]?.merged === 'united' &&
    !isList(row[field]);
  // Whoever takes a delivery back goes back to the price of the last one, which perhaps only the server knows.
  const isGoneBackFrom = (field: string) =>
    field === 'buyPrice' && story.notes.some(({ meta }) => meta?.replaced_buy_price !== undefined);
  const fields = Object.keys(table.columns).filter(
    (field) =>
      isWrittenByPeople(table, field) && !isEmptied(field) && !isUnited(field) && !isGoneBackFrom(field),
  );
  return fields
    .map((field) => (isList(row[field]) ? missingEntry : wrongValue)(field, row[field], story))
    .find(Boolean);
}

function isWrittenByPeople({ columns, sync, name }: SyncedTable, field: string): boolean {
  // These values are merged instead of replaced: counted quantities, fees and a customer's primary number. Of two members who
  // cancel a repair, the one whom the server hears first has done it. And only the server knows which drawer was open.
  const settled = ['extraFees', 'primaryPhone', 'isPrimary', 'closedBy', 'cashSessionId'];
  if (name === inventoryCountLines.name || settled.includes(field)) return false;
  return !['serverComputed', 'stateMachine'].includes(columns[field]!.policy ?? sync.policy);
}

const isList = (value: unknown) => typeof value === 'string' && value.startsWith('[');

/** An entry of a list that somebody added and nobody removed, but that is missing. */
function missingEntry(field: string, value: unknown, story: RowStory): string | undefined {
  const { notes, isRefused, bills } = story;
  const entriesOf = (list: unknown) => readList(String(list), (entry) => JSON.stringify(entry));
  // A reopened repair begins a new list, whoever had heard of the former one.
  const begunAt = Math.max(0, ...notes.filter(({ values }) => values[field] === null).map(({ at }) => at));
  const changes = notes
    .filter(({ at, values }) => at >= begunAt && values[field] !== undefined)
    .map((note) => ({ note, before: entriesOf(note.before[field]), after: entriesOf(note.values[field]) }));
  const gone = new Set(
    changes.flatMap(({ before, after }) => before.filter((entry) => !after.includes(entry))),
  );
  const there = new Set([...entriesOf(value), ...gone]);
  const missing = changes
    .filter(({ note }) => !isRefused(note))
    .flatMap(({ before, after }) => after.filter((entry) => !before.includes(entry)))
    // A fee may arrive while the former visit is still open for the server. Then it is on that bill.
    .find((entry) => !there.has(entry) && !bills.includes(entry));
  return missing && `${field} is ${value}, without ${missing}`;
}

/** A final value is wrong if somebody replaced it with knowledge of it, or clearly later. */
function wrongValue(field: string, value: unknown, { notes, ...story }: RowStory): string | undefined {
  const writes = notes.filter(({ values }) => values[field] !== undefined);
  const standing = writes.filter((note) => !story.isRefused(note));
  const last = writes.filter(
    (write) =>
      !standing.some((later) => later.at > write.at && sameValue(later.before[field], write.values[field])),
  );
  const isOld = standing.some(({ before }) => sameValue(before[field], value));
  const winner = last.findLast(({ values }) => sameValue(values[field], value));
  // The server says when a repair got its status. Two moments of the same second can then look like one.
  const isSameMoment = last.some(
    ({ values }) => /At$/.test(field) && Math.abs(Number(values[field]) - Number(value)) < AT_ONCE_MS,
  );
  if (!winner && isSameMoment) return undefined;
  // What comes from a backup may be dated by a wrong clock, and then seem later than what the lost device did since.
  const isKnown = last.some(({ userId }) => story.isSteady(userId) || !story.isDouble(userId));
  if (!winner)
    return isOld && isKnown ? `${field} is ${value} again, not ${last[0]?.values[field]}` : undefined;

  // Changes that wait together to be sent count as made at the time of the last one.
  const lastTouch = Math.max(...notes.filter(({ userId }) => userId === winner.userId).map(({ at }) => at));
  const later = last.find(
    (write) =>
      !story.isRefused(write) &&
      [write, winner].every(({ userId }) => story.isSteady(userId)) &&
      write.userId !== winner.userId &&
      !sameValue(write.values[field], value) &&
      write.at > lastTouch + AT_ONCE_MS,
  );
  return later && `${field} is ${value}, not the later ${later.values[field]}`;
}

/** For each merged customer, the one who stayed. */
async function mergedCustomers(read: Reader): Promise<ReadonlyMap<string, string>> {
  const merged = await read.all(
    sql`SELECT id, merged_into_id FROM ${customers} WHERE merged_into_id IS NOT NULL`,
    pick(customers, 'id', 'mergedIntoId'),
  );
  return new Map(merged.map(({ id, mergedIntoId }) => [id, String(mergedIntoId)]));
}

/** The values with merged customers replaced by those who stayed. */
function ofThoseWhoStayed(merged: ReadonlyMap<string, string>, values: Values): Values {
  const stayed = (value: unknown): unknown => {
    const into = merged.get(String(value));
    return into === undefined ? value : stayed(into);
  };
  return Object.fromEntries(Object.entries(values).map(([field, value]) => [field, stayed(value)]));
}

async function readRows(read: Reader, tables: ReadonlySet<SyncedTable>): Promise<Map<string, Values>> {
  const rows = new Map<string, Values>();
  for (const table of tables) {
    const found = (await read.all(sql`SELECT * FROM ${table}`, asStored(table))) as unknown as Values[];
    for (const row of found) rows.set(String(row.id), row);
  }
  return rows;
}
