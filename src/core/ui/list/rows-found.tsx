import { rowsFound } from '#core/l10n/counts/rows.ts';
import { useText } from '#core/l10n/language.ts';
import { Announced } from '../announced.tsx';

/**
 * Says to screen readers how many rows a search has found. Leave out the count while nobody searches.
 *
 *     <RowsFound count={search ? found.length : undefined} />
 */
export function RowsFound({ count }: { count: number | undefined }) {
  const t = useText();
  return <Announced>{count === undefined ? '' : t(rowsFound, { count })}</Announced>;
}
