import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import type { FilteredList, ListFilter } from './filtered-list.ts';

/**
 * Opens the page of a list at some of its rows. Once the user has gone elsewhere, it is filtered as before.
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
  // Whoever cleared the filter meanwhile, or took over the device, has none.
  container.set(filter, (left) => (left === unfiltered ? left : own));
}
