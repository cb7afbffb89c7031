import { mdiClose } from '@mdi/js';
import { casePartStates } from '#core/codes/parts.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { remove } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Settling } from '#core/ui/actions/settling.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { CasePartLine } from '../../data/repair/case-part-lines.ts';
import { markCasePartUsed, removeCasePart } from '../../data/repair/change-case-part.ts';
import * as texts from './texts.ts';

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
  const { use, takeOff } = useCasePartActions(line, caseId, isOver);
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

function useCasePartActions({ id, name, state }: CasePartLine, caseId: string, isOver: boolean) {
  const t = useText();
  const container = useContainer();
  const writer = () => container.read(syncWriterProvider);
  const options = { failed: texts.actionFailed };
  return {
    use: useAction(() => writer().transaction(markCasePartUsed, { id, caseId }), undefined, options),
    takeOff: useAction(
      async () => {
        const question = {
          title: t(texts.removePart, { name: inOwnDirection(name) }),
          message: [t(texts.removedPartReturns), isOver && t(texts.invoiceStays)].filter(Boolean).join(' '),
          confirmLabel: t(remove),
        };
        if (!(await confirmDanger(container, question))) return;
        await decidedOn(container, { state }, (seen) =>
          writer().transaction(removeCasePart, { id, caseId, seen }),
        );
      },
      undefined,
      options,
    ),
  };
}
