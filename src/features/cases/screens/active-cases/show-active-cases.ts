import type { Container } from '#core/providers/index.ts';
import { visitFiltered } from '#core/shop/visit-filtered.ts';
import type { ActiveCaseFilter } from '../../data/lists/active-case-view.ts';
import { activeCases } from '../../data/lists/active-cases.ts';
import { activeCasesPath } from '../../paths.ts';

/**
 * Opens the active repairs with a filter that lasts for this visit: `showActiveCases(container, { overdue: true })`.
 */
export function showActiveCases(container: Container, filter: Partial<ActiveCaseFilter>): void {
  void visitFiltered(container, activeCasesPath, activeCases, filter);
}
