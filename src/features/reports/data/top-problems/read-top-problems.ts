import { compareTexts } from '#core/data/compare-texts.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { readTexts } from '#core/data/json.ts';
import { notDeleted, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { every, namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import type { Text } from '#core/l10n/text.ts';
import { periodBounds } from '#core/time/period.ts';
import { listClosedCycles } from '../closed-cycles.ts';
import { countsFor } from '../counts-for.ts';
import type { ReportFilters } from '../report/filters.ts';
import { percentageOf } from '../report/percentage.ts';
import type { ReportViewer } from '../report/report.ts';

export interface TopProblems {
  readonly problems: readonly FrequentProblem[];
  readonly models: readonly FrequentModel[];
}

export interface FrequentProblem extends Frequency {
  readonly label: Label;
  /** Of the devices whose repair is over. `undefined` for members who do not see what the shop earns. */
  readonly averageBilled: number | null | undefined;
}

export interface FrequentModel extends Frequency {
  readonly brand: string;
  readonly model: string;
  readonly topProblems: readonly Label[];
}

interface Frequency {
  readonly count: number;
  /** Of all devices. */
  readonly share: number | null;
  /** Among those whose owner has decided. */
  readonly acceptanceRate: number | null;
}

/** As a customer said it, or from the shop's list of faults; empty where that has lost it. */
type Label = string | Text;

/** How many problems and models are told. */
const MOST = 20;

/** What the devices that came in had, and which they were, the most frequent first. */
export async function readTopProblems(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<TopProblems> {
  const received = receivedIn(filters);
  const [devices, names, billed] = await Promise.all([
    listReceivedDevices(read, viewer, received, filters),
    readProblemNames(read, viewer.tenantId),
    viewer.may.has('reports.financial') ? readBilled(read, viewer, received) : undefined,
  ]);

  const problemsOf = (device: Device) => problemsNamed(device, names);
  const frequencyOf = (some: readonly Device[]): Frequency => {
    const accepted = some.filter(({ decision }) => decision === 'accepted').length;
    const refused = some.filter(({ decision }) => decision === 'refused').length;
    return {
      count: some.length,
      share: percentageOf(some.length, devices.length),
      acceptanceRate: percentageOf(accepted, accepted + refused),
    };
  };
  return {
    problems: mostFrequent(groupsOf(devices, problemsOf), MOST).map(({ label, members }) => ({
      label,
      ...frequencyOf(members),
      averageBilled: billed && averageOf(members.flatMap(({ id }) => billed.get(id) ?? [])),
    })),
    models: mostFrequent(groupsOf(devices, modelOf), MOST).map(({ members }) => ({
      brand: oneSpaced(members[0]!.brand),
      model: oneSpaced(members[0]!.model),
      ...frequencyOf(members),
      topProblems: mostFrequent(groupsOf(members, problemsOf), 3)
        .map(({ label }) => label)
        .filter((label) => label !== ''),
    })),
  };
}

const device = pick(caseItems, 'id', 'decision', 'reportedProblem', 'reportedProblemIds', 'brand', 'model');

type Device = Shaped<typeof device>;

/** A condition on the repairs `c` and their cycles `y`: new repairs, and those that came back. */
function receivedIn({ period, branchId }: ReportFilters): Sql {
  const days = periodBounds(period);
  return every(
    sql`(y.number = 1 AND ${within(days, sql`c.received_at`)}) OR (y.number > 1 AND ${within(days, sql`y.opened_at`)})`,
    branchId && sql`c.branch_id = ${branchId}`,
  );
}

function listReceivedDevices(
  read: Reader,
  viewer: ReportViewer,
  received: Sql,
  { categoryId }: ReportFilters,
): Promise<Device[]> {
  const where = every(countsFor(viewer), received, categoryId && sql`i.device_category_id = ${categoryId}`);
  return read.all(
    sql`SELECT ${namesOf(device, 'i')}
        FROM ${cases} c JOIN ${caseCycles} y ON y.case_id = c.id
        JOIN ${caseItems} i ON i.case_cycle_id = y.id AND ${notDeleted('i')}
        WHERE ${where} ORDER BY c.received_at, i.id`,
    device,
  );
}

/** What each device was billed, of those whose repair is over. */
async function readBilled(read: Reader, viewer: ReportViewer, received: Sql) {
  const closed = await listClosedCycles(read, viewer, received);
  return new Map(closed.flatMap((cycle) => cycle.devices.map(({ id, billedShare }) => [id, billedShare])));
}

/** The shop's list of faults, those that it has given up too. */
async function readProblemNames(read: Reader, tenantId: string): Promise<ReadonlyMap<string, Text>> {
  const rows = await read.all(
    sql`SELECT id, label, label_i18n FROM ${commonProblems} WHERE tenant_id = ${tenantId}`,
    pick(commonProblems, 'id', 'label', 'labelI18n'),
  );
  return new Map(rows.map(({ id, label, labelI18n }) => [id, storedText(label, labelI18n)]));
}

interface Named {
  readonly key: string;
  readonly label: Label;
}

/** The faults that were picked for a device; where none was, what its owner said. */
function problemsNamed(
  { reportedProblemIds, reportedProblem }: Device,
  names: ReadonlyMap<string, Text>,
): readonly Named[] {
  const ids = new Set(readTexts(reportedProblemIds).filter((id) => id !== ''));
  if (ids.size > 0) return [...ids].map((id) => ({ key: id, label: names.get(id) ?? '' }));
  const words = oneSpaced(reportedProblem);
  return words ? [{ key: words.toLowerCase(), label: words }] : [];
}

function modelOf({ brand, model }: Device): readonly Named[] {
  const label = [oneSpaced(brand), oneSpaced(model)].join('\n');
  return label === '\n' ? [] : [{ key: label.toLowerCase(), label }];
}

function oneSpaced(typed: string | null): string {
  return (typed ?? '').replace(/\s+/g, ' ').trim();
}

interface Group extends Named {
  readonly members: readonly Device[];
}

/** Devices by what they have in common; one can be in several groups. */
function groupsOf(devices: readonly Device[], namesOf: (device: Device) => readonly Named[]): Group[] {
  const named = devices.flatMap((member) => namesOf(member).map((name) => ({ ...name, member })));
  return [...groupBy(named, ({ key }) => key)].map(([key, same]) => ({
    key,
    label: same[0]!.label,
    members: same.map(({ member }) => member),
  }));
}

/** Of groups of one size, the first by its name. */
function mostFrequent(groups: readonly Group[], most: number): readonly Group[] {
  const nameOf = ({ label }: Group) => (typeof label === 'string' ? label : label.fr);
  return groups
    .toSorted((a, b) => b.members.length - a.members.length || compareTexts(nameOf(a), nameOf(b)))
    .slice(0, most);
}

function averageOf(amounts: readonly number[]): number | null {
  return amounts.length === 0 ? null : Math.round(sumOf(amounts) / amounts.length);
}
