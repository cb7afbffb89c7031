import type { CaseSummary } from '../../data/case-summary.ts';

type Assigned = Pick<CaseSummary, 'technicianId' | 'technicianName' | 'priority'>;

/** A part of the board: the repairs of one technician, or of one priority. */
export interface BoardLane<Repair extends Assigned> {
  readonly key: string;
  /** The technician's name. Lanes by priority have none and are named after their key. */
  readonly name?: string;
  readonly repairs: readonly Repair[];
}

/** Divides repairs, or counts of repairs. */
export function caseBoardLanes<Repair extends Assigned>(
  repairs: readonly Repair[],
  divide: 'none' | 'technician' | 'priority',
): BoardLane<Repair>[] {
  if (divide === 'none') return [{ key: 'all', repairs }];
  if (divide === 'priority') {
    const lanes = (['urgent', 'normal'] as const).map((key) => ({
      key,
      repairs: repairs.filter(({ priority }) => priority === key),
    }));
    return lanes.filter((lane) => lane.repairs.length > 0);
  }
  const keyOf = ({ technicianId }: Repair) => technicianId ?? 'unassigned';
  const lanes = [...new Set(repairs.map(keyOf))].map((key): BoardLane<Repair> => {
    const own = repairs.filter((repair) => keyOf(repair) === key);
    return { key, name: own.at(-1)?.technicianName ?? '', repairs: own };
  });
  return lanes.sort((a, b) => rank(a).localeCompare(rank(b)) || a.key.localeCompare(b.key));
}

/** Unassigned repairs come first. */
function rank({ key, name = '' }: Pick<BoardLane<Assigned>, 'key' | 'name'>): string {
  return key === 'unassigned' ? '' : ` ${name.toLowerCase()}`;
}
