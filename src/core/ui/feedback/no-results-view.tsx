/*
 * Turns an empty search into a `StateView`: it picks the headline from the search text and builds
 * the button that clears the filters. Other props go through to the view unchanged.
 */
import { mdiFilterOffOutline, mdiMagnifyClose } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { clearFilters } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { StateView, type StateViewProps } from './state-view.tsx';

const noResultsFor = text(
  'Aucun résultat pour « {query} »',
  'No results for "{query}"',
  'لا توجد نتائج لـ «{query}»',
);
const noResultsWithFilters = text(
  'Aucun résultat avec ces filtres',
  'No results with these filters',
  'لا توجد نتائج بهذه الفلاتر',
);

/**
 * `action` is left out because it is built here from `onClearFilters`. The rest is optional, as
 * icon and title have defaults.
 */
interface NoResultsViewProps extends Partial<Omit<StateViewProps, 'action' | 'actionVariant'>> {
  /** The search text. */
  query?: string;
  /**
   * Without it there is no button.
   */
  onClearFilters?: () => unknown;
  clearFiltersTestId?: string;
}

/**
 * Shown if nothing matches a search or filters.
 *
 *     <NoResultsView query={search} onClearFilters={clear} />
 */
export function NoResultsView({
  query = '',
  onClearFilters,
  clearFiltersTestId,
  icon = mdiMagnifyClose,
  title,
  ...view
}: NoResultsViewProps) {
  const t = useText();
  // A query of spaces alone counts as none, so the headline then speaks of the filters.
  const searched = query.trim();
  return (
    <StateView
      {...view}
      icon={icon}
      title={title ?? (searched ? t(noResultsFor, { query: searched }) : t(noResultsWithFilters))}
      action={
        onClearFilters && {
          label: t(clearFilters),
          icon: mdiFilterOffOutline,
          onPress: onClearFilters,
          testId: clearFiltersTestId,
        }
      }
    />
  );
}
