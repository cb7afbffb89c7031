import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { type ActiveCaseFilter, everyActiveCase } from '../../data/lists/active-case-view.ts';
import { activeCases } from '../../data/lists/active-cases.ts';
import { activeCasesPath } from '../../paths.ts';

/** Opens the list of active repairs at some of them: `showActiveCases(container, { overdue: true })`. */
export function showActiveCases(container: Container, filter: Partial<ActiveCaseFilter>): void {
  container.set(activeCases.filter, { ...everyActiveCase, ...filter });
  container.read(navigatorProvider).go(activeCasesPath);
}
