import { useState } from 'react';
import { type CaseStatus, caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { CaseStatusBadge } from '../../components/case-status-badge.tsx';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { type CaseMoves, caseMovesProvider } from '../../data/workflow/case-moves.ts';
import { isTransitionAllowed } from '../../data/workflow/case-transitions.ts';
import styles from './move-case-sheet.module.css';
import { moveTitle, priceIsFixed } from './texts.ts';
import { transitionBlockedMessage } from './transition-blocked-message.ts';

/** A choice of statuses for a repair. Those that it cannot get now say why. */
export function MoveCaseSheet({ repair: opened }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  // Follows the repair live: a colleague may move it while this is open.
  const repair = useWatch(caseDetailProvider(opened.id)).data?.summary ?? opened;
  const close = useClose<CaseStatus>();
  const moves = useWatch(caseMovesProvider);
  // The order never changes while this is open. Otherwise a tap could hit another status.
  const [statuses] = useState(() => statusesToShow(repair.status, moves));
  return (
    <ModalScaffold title={t(moveTitle, { reference: isolate(caseDisplayReference(repair)) })}>
      <ul className={styles.statuses}>
        {statuses.map((status) => (
          <li key={status}>
            <button
              type="button"
              className={styles.status}
              disabled={!moves.allows(repair.status, status)}
              // Ignores the second click of a double click: it was meant for the button that opened this.
              onClick={({ detail: clicks }) => clicks < 2 && close(status)}
              data-testid={`move-${status}`}
            >
              <CaseStatusBadge status={status} size="m" />
              <span className={styles.reason}>
                {transitionBlockedMessage(t, repair.status, status) ??
                  (status === 'completed' && t(priceIsFixed, { amount: format.money(repair.agreedTotal) }))}
              </span>
            </button>
          </li>
        ))}
      </ul>
    </ModalScaffold>
  );
}

/** Possible statuses come first. Moves that this member may never make are left out. */
function statusesToShow(from: CaseStatus, moves: CaseMoves): CaseStatus[] {
  const others = caseStatuses.all.filter(
    (status) => status !== from && !(isClosedStatus(from) && isClosedStatus(status)),
  );
  return [
    ...others.filter((status) => moves.allows(from, status)),
    ...others.filter((status) => !isTransitionAllowed(from, status)),
  ];
}
