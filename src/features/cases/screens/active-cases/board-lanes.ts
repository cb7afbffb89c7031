import type { CaseSummary } from '../../data/case-summary.ts';

/** A part of the board: the repairs of one technician, or of one priority. */
export interface BoardLane {
  readonly key: string;
  /** The technician's name. Lanes by priority have none and are named after their key. */
  readonly name?: string;
  readonly repairs: readonly CaseSummary[];
}

export function caseBoardLanes(
  repairs: readonly CaseSummary[],
  divide: 'none' | 'technician' | 'priority',
): BoardLane[] {
  if (divide === 'none') return [{ key: 'all', repairs }];
  if (divide === 'priority') {
    const lanes = (['urgent', 'normal'] as const).map((key) => ({
      key,
      repairs: repairs.filter(({ priority }) => priority === key),
    }));
    return lanes.filter((lane) => lane.repairs.length > 0);
  }
  const keyOf = ({ technicianId }: CaseSummary) => technicianId ?? 'unassigned';
  const lanes = [...new Set(repairs.map(keyOf))].map((key): BoardLane => {
    const own = repairs.filter((repair) => keyOf(repair) === key);
    return { key, name: own.at(-1)?.technicianName ?? '', repairs: own };
  });
  return lanes.sort((a, b) => rank(a).localeCompare(rank(b)) || a.key.localeCompare(b.key));
}

/** Unassigned repairs come first. */
function rank({ key, name = '' }: BoardLane): string {
  return key === 'unassigned' ? '' : ` ${name.toLowerCase()}`;
}
