/*
 * Shows one part of a repair with its quantity, state, device and total, and offers the changes
 * that its state allows. The row keeps no copy of the line: using and taking off go through
 * `useCasePartActions`, which writes them. Taking off waits for a confirmation, using does not.
 * Without `mayEdit` there are no buttons.
 */
import { mdiClose } from '@mdi/js';
import { casePartStates } from '#core/codes/parts.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { remove } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Settling } from '#core/ui/actions/settling.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { CasePartLine } from '../../data/repair/case-part-lines.ts';
import * as texts from './texts.ts';
import { useCasePartActions } from './use-case-part-actions.ts';

interface CasePartRowProps {
  line: CasePartLine;
  /** The position among the parts of its device. */
  place: number;
  caseId: string;
  mayEdit: boolean;
  /** The customer was billed already. */
  isOver: boolean;
}

/** One part of a repair. A planned part can be marked as used, and any part can be taken off. */
export function CasePartRow({ line, place, caseId, mayEdit, isOver }: CasePartRowProps) {
  const t = useText();
  const format = useFormats();
  const { id, name, qty, state, device, lineTotal } = line;
  const container = useContainer();
  // The callback runs when the part is to be taken off, and its answer decides whether anything is
  // written. The sentence about the invoice is added only if `isOver`; otherwise the `false` in
  // its place is filtered out before joining, so that it does not end up in the message.
  const { use, takeOff } = useCasePartActions(line, caseId, () =>
    confirmDanger(container, {
      title: t(texts.removePart, { name: inOwnDirection(name) }),
      message: [t(texts.removedPartReturns), isOver && t(texts.invoiceStays)].filter(Boolean).join(' '),
      confirmLabel: t(remove),
    }),
  );
  // Only these two states offer the button that marks the part as used. A used part keeps just the
  // one for removing it, and a returned part has neither.
  const isWaiting = state === 'planned' || state === 'reserved';
  return (
    <SectionRow
      label={[
        `${format.quantity(qty)} × ${inOwnDirection(name)}`,
        line.partId === null && t(texts.notInStock),
      ]
        .filter(Boolean)
        .join(' ')}
      detail={joinFacts([t(casePartStates.labels[state]), device, format.money(lineTotal)])}
      end={
        mayEdit && (
          <Settling meaning={String(place)}>
            {isWaiting && (
              <IntentButton
                label={t(texts.usePart)}
                intent="positive"
                variant="subtle"
                size="m"
                loading={use.busy}
                onPress={use.run}
                testId={`case-part-use-${id}`}
              />
            )}
            {state !== 'returned' && (
              <IconButton
                label={t(remove)}
                icon={mdiClose}
                size="m"
                loading={takeOff.busy}
                onPress={takeOff.run}
                testId={`case-part-remove-${id}`}
              />
            )}
          </Settling>
        )
      }
      testId={`case-part-${id}`}
    />
  );
}
