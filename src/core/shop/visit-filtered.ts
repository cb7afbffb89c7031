import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import type { FilteredList, ListFilter } from './filtered-list.ts';

/**
 * Opens a list's page with a certain filter. When the user leaves, the filter is as before.
 *
 *     void visitFiltered(container, activeCasesPath, activeCases, { overdue: true });
 */
export async function visitFiltered<Filter extends ListFilter>(
  container: Container,
  path: string,
  { filter, unfiltered }: Pick<FilteredList<Filter, unknown, unknown>, 'filter' | 'unfiltered'>,
  wanted: Partial<Filter>,
): Promise<void> {
  const own = container.read(filter);
  container.set(filter, { ...unfiltered, ...wanted });
  await container.read(navigatorProvider).visit(path);
  // If the filter was cleared meanwhile, or another member has taken over, it stays empty.
  container.set(filter, (left) => (left === unfiltered ? left : own));
}
