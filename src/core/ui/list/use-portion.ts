import type { Portion } from '#core/db/portion.ts';
import type { Live, LiveProvider } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { useStateOf } from '../form/use-state-of.ts';

/** Rows of which only the first may be shown. A `DataList` says so by itself. Below other rows stands their `Rest`. */
export interface ShownRows<Row> {
  readonly status: Live<unknown>['status'];
  readonly data: readonly Row[] | undefined;
  /** How many there are in all. Undefined until that is known. */
  readonly count: number | undefined;
  /** Undefined if all are shown. */
  readonly showMore: (() => void) | undefined;
}

interface Options {
  /** For a search: keeps its last answer until the next one arrives, so that nothing flickers or jumps while somebody types. */
  keepsLast?: boolean;
}

/** Who asks for more wants to see the others, not the next handful. Few presses lead to the oldest of thousands. */
const moreThan = (limit: number) => limit + Math.max(limit, 100);

/**
 * The first rows of a list, and more when somebody asks for them. Only then they are read.
 *
 *     const movements = usePortion(50, (limit) => partMovementsProvider({ partId, limit }));
 *     <>
 *       {movements.data?.map((movement) => <SectionRow … />)}
 *       <Rest of={movements} />
 *     </>
 */
export function usePortion<Row>(
  first: number,
  of: (limit: number) => LiveProvider<Portion<Row> | undefined>,
  { keepsLast = false }: Options = {},
): ShownRows<Row> {
  // Another search or record begins with its first rows.
  const subject = of(first).name;
  const [limit, setLimit] = useStateOf(subject, () => first);
  const { status, data } = useWatch(of(limit));
  // The shorter list stays while a longer one is read, but nothing that only another member may see.
  const viewer = useWatch(viewerProvider)?.userId;
  const [last, keep] = useStateOf(`${viewer} ${keepsLast || subject}`, () => data);
  if (data && data !== last) keep(() => data);
  const shown = data ?? last;
  return {
    status,
    ...extentOf(shown, () => setLimit(moreThan)),
  };
}

interface FirstRows<Row> extends ShownRows<Row> {
  readonly data: readonly Row[];
}

/**
 * The same for rows that are read already. With another `subject`, the first ones are shown again.
 *
 *     const prices = useFirst(8, fitting, device.id);
 */
export function useFirst<Row>(first: number, rows: readonly Row[], subject?: string | null): FirstRows<Row> {
  const [limit, setLimit] = useStateOf(subject, () => first);
  const shown = { rows: rows.slice(0, limit), count: rows.length };
  return { status: 'data', ...extentOf(shown, () => setLimit(moreThan)), data: shown.rows };
}

function extentOf<Row>(shown: Portion<Row> | undefined, showMore: () => void) {
  const isCut = shown !== undefined && shown.rows.length < shown.count;
  return { data: shown?.rows, count: shown?.count, showMore: isCut ? showMore : undefined };
}
