/*
 * Ranks the problems and the models of the devices received in a period, with how often each
 * occurs, how many offers were accepted and what was billed on average. Devices, problem names and
 * billed amounts are read side by side and then grouped in memory: a function turns each device
 * into zero or more named keys, groupsOf gathers the devices under each key, and mostFrequent
 * sorts the groups. Problems and models share these steps and differ in that function. Shares are
 * measured against all devices read, including those that name no problem or model.
 */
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
  /** The average for finished repairs. Undefined if the member may not see the shop's revenue. */
  readonly averageBilled: number | null | undefined;
}

export interface FrequentModel extends Frequency {
  readonly brand: string;
  readonly model: string;
  readonly topProblems: readonly Label[];
}

interface Frequency {
  readonly count: number;
  /** The share of all devices. */
  readonly share: number | null;
  /** The share of offers that were accepted, among those with an answer. */
  readonly acceptanceRate: number | null;
}

/** The customer's own words, or an entry of the shop's list of problems. Empty if that entry is missing. */
type Label = string | Text;

/** The most frequent problems and models among the devices that were received. */
export async function readTopProblems(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<TopProblems> {
  const received = receivedIn(filters);
  // Billed amounts are read only for a member with reports.financial. For others billed stays
  // undefined, and averageBilled with it.
  const [devices, names, billed] = await Promise.all([
    listReceivedDevices(read, viewer, received, filters),
    readProblemNames(read, viewer.tenantId),
    viewer.may.has('reports.financial') ? readBilled(read, viewer, received) : undefined,
  ]);

  const problemsOf = (device: Device) => problemsNamed(device, names);
  // Devices whose offer was neither accepted nor refused count towards the share but not towards
  // the acceptance rate. With one accepted, one refused and one not repairable, the rate is 1 of
  // 2.
  const frequencyOf = (some: readonly Device[]): Frequency => {
    const accepted = some.filter(({ decision }) => decision === 'accepted').length;
    const refused = some.filter(({ decision }) => decision === 'refused').length;
    return {
      count: some.length,
      share: percentageOf(some.length, devices.length),
      acceptanceRate: percentageOf(accepted, accepted + refused),
    };
  };
  // The average leaves out devices without an entry in billed, so open repairs do not lower it,
  // while an amount of 0 does count. In topProblems, a problem whose list entry is missing still
  // takes one of the three places before it is dropped, so the list can be shorter.
  return {
    problems: mostFrequent(groupsOf(devices, problemsOf)).map(({ label, members }) => ({
      label,
      ...frequencyOf(members),
      averageBilled: billed && averageOf(members.flatMap(({ id }) => billed.get(id) ?? [])),
    })),
    models: mostFrequent(groupsOf(devices, modelOf)).map(({ members }) => ({
      brand: oneSpaced(members[0]!.brand),
      model: oneSpaced(members[0]!.model),
      ...frequencyOf(members),
      topProblems: mostFrequent(groupsOf(members, problemsOf))
        .slice(0, 3)
        .map(({ label }) => label)
        .filter((label) => label !== ''),
    })),
  };
}

const device = pick(caseItems, 'id', 'decision', 'reportedProblem', 'reportedProblemIds', 'brand', 'model');

type Device = Shaped<typeof device>;

/** A condition on the repairs `c` and their cycles `y`: new and reopened repairs in the period. */
function receivedIn({ period, branchId }: ReportFilters): Sql {
  // A first cycle is dated by the receipt of the repair, a later one by its own opening. A repair
  // received last year that came back within the period therefore counts for its return alone.
  const days = periodBounds(period);
  return every(
    sql`(y.number = 1 AND ${within(days, sql`c.received_at`)}) OR (y.number > 1 AND ${within(days, sql`y.opened_at`)})`,
    branchId && sql`c.branch_id = ${branchId}`,
  );
}

/**
 * The order matters beyond the query: groupsOf takes the label from the first device of a group,
 * so the spelling of the device received earliest is the one shown.
 */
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

/** The amount billed for each device, if its repair has ended. */
async function readBilled(read: Reader, viewer: ReportViewer, received: Sql) {
  // The category filter is not applied here. Amounts are looked up by device id, so entries for
  // devices of other categories are simply not used.
  const closed = await listClosedCycles(read, viewer, received);
  return new Map(closed.flatMap((cycle) => cycle.devices.map(({ id, billedShare }) => [id, billedShare])));
}

/** The shop's list of problems, including deleted ones. */
async function readProblemNames(read: Reader, tenantId: string): Promise<ReadonlyMap<string, Text>> {
  // Deleted entries are read too, because a device in the period may still refer to one and would
  // otherwise lose its label.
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

/** The problems chosen from the list, or else the customer's description. */
function problemsNamed(
  { reportedProblemIds, reportedProblem }: Device,
  names: ReadonlyMap<string, Text>,
): readonly Named[] {
  // The set makes a device count once for a problem that was chosen twice: the ids "screen",
  // "screen" and "" leave a single key.
  const ids = new Set(readTexts(reportedProblemIds).filter((id) => id !== ''));
  if (ids.size > 0) return [...ids].map((id) => ({ key: id, label: names.get(id) ?? '' }));
  const words = oneSpaced(reportedProblem);
  return words ? [{ key: words.toLowerCase(), label: words }] : [];
}

function modelOf({ brand, model }: Device): readonly Named[] {
  // The line break is a separator that cannot occur in either part, since oneSpaced turns it into
  // a space. So "A B" with "C" does not fall together with "A" and "B C". If both parts are empty,
  // only the separator is left and the device joins no group.
  const label = [oneSpaced(brand), oneSpaced(model)].join('\n');
  return label === '\n' ? [] : [{ key: label.toLowerCase(), label }];
}

function oneSpaced(typed: string | null): string {
  return (typed ?? '').replace(/\s+/g, ' ').trim();
}

interface Group extends Named {
  readonly members: readonly Device[];
}

/** Groups devices by names. A device can belong to several groups. */
function groupsOf(devices: readonly Device[], namesOf: (device: Device) => readonly Named[]): Group[] {
  // Makes one entry for each pair of device and name. A device with two problems lands in two
  // groups, so the shares of all problems can add up to more than the whole.
  const named = devices.flatMap((member) => namesOf(member).map((name) => ({ ...name, member })));
  return [...groupBy(named, ({ key }) => key)].map(([key, same]) => ({
    key,
    label: same[0]!.label,
    members: same.map(({ member }) => member),
  }));
}

/** Groups of equal size are sorted by name. */
function mostFrequent(groups: readonly Group[]): readonly Group[] {
  // Translated labels are compared by their French text, so the order does not depend on the
  // reader's language.
  const nameOf = ({ label }: Group) => (typeof label === 'string' ? label : label.fr);
  return groups.toSorted((a, b) => b.members.length - a.members.length || compareTexts(nameOf(a), nameOf(b)));
}

/**
 * No amounts give null instead of a division by zero. Otherwise the result is a whole number:
 * 1,000 and 501 give 751.
 */
function averageOf(amounts: readonly number[]): number | null {
  return amounts.length === 0 ? null : Math.round(sumOf(amounts) / amounts.length);
}
