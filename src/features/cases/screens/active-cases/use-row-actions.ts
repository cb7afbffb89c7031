/*
 * Gives a list two ways to act on a repair: open its page, or show a menu of actions. The menu
 * takes its entries from the shared `caseActions`, and the keys named here choose which of them
 * are asked for and under which test id.
 */
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { caseMovesProvider } from '../../data/workflow/case-moves.ts';
import { casePath } from '../../paths.ts';
import { caseActions } from '../case-actions.ts';
import { moveTo } from './texts.ts';

/** What can be done with a repair from a list. */
export function useRowActions() {
  const container = useContainer();
  const navigator = useNavigator();
  const offer = useRecordActions(caseActions);
  const moves = useWatch(caseMovesProvider);

  const open = (repair: CaseSummary) => void navigator.push(casePath(repair.id));

  // `at` is the point where the menu should appear; a caller without one leaves it out.
  function showActions(repair: CaseSummary, at?: { x: number; y: number }): void {
    // When no move leads from the status, the `move` entry is falsy instead of an object.
    // Otherwise it brings its own label in place of the one in `caseActions`.
    const actions = offer(repair, {
      open: 'case-context-open',
      reopen: 'case-context-reopen',
      move: moves.leadFrom(repair.status) && { testId: 'case-context-move', label: moveTo },
      notify: 'case-context-notify',
      call: 'case-context-call',
    });
    showMenu(container, { title: caseDisplayReference(repair), actions, at });
  }

  return { open, showActions };
}
