/*
 * Ends a stock count as completed or cancelled along the same path: ask, write the new status with
 * closeCount in a transaction, then report the result and leave. Each action returns true only
 * after its write has gone through, and that value decides whether leave does anything. The
 * question before completing contains a component that watches the count, so its figures can still
 * change while the dialog is open.
 */
import { partCount } from '#core/l10n/counts/parts.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { confirm, confirmDanger } from '#core/ui/modal/confirm.tsx';
import { countDifferences, differenceOf, signed } from '../../data/counts/count-differences.ts';
import { inventoryCountLinesProvider, partsToEmptyProvider } from '../../data/counts/open-count.ts';
import { closeCount } from '../../data/counts/write-count.ts';
import * as texts from './texts.ts';
import { tellOfEnd } from './use-told-of-end.ts';

/** Completes or cancels the stock count, after a question, and leaves the page. */
export function useClosing(countId: string) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();

  // Receives false when the question was declined, and then the page stays as it is. The message
  // is not awaited, so the page closes without waiting for the result to be read.
  function leave(isOver: boolean) {
    if (!isOver) return;
    void tellOfEnd(container, countId);
    navigator.pop();
  }

  const options = { failed: texts.notSaved };
  return {
    validate: useAction(
      async () => {
        // Without "as const", TypeScript would widen the intent to a plain string.
        const question = {
          title: t(texts.askToValidate),
          message: <Corrections countId={countId} />,
          confirmLabel: t(texts.validate),
          intent: 'positive',
          testIds: { primary: 'count-confirm', cancel: 'count-confirm-cancel' },
        } as const;
        // Declining returns before the transaction, so the count stays open and nothing is
        // written.
        if (!(await confirm(container, question))) return false;
        await container.read(syncWriterProvider).transaction(closeCount, countId, 'completed');
        return true;
      },
      leave,
      options,
    ),
    cancel: useAction(
      async () => {
        const question = {
          title: t(texts.askToCancel),
          message: t(texts.nothingWillBeCorrected),
          confirmLabel: t(texts.cancelCount),
          cancelLabel: t(texts.keepCounting),
        };
        if (!(await confirmDanger(container, question))) return false;
        await container.read(syncWriterProvider).transaction(closeCount, countId, 'cancelled');
        return true;
      },
      leave,
      options,
    ),
  };
}

/**
 * The corrections that completing the count will make. It is live: a quantity that was just typed may still be on its
 * way.
 */
function Corrections({ countId }: { countId: string }) {
  const t = useText();
  const format = useFormats();
  const { lines, value } = countDifferences(useWatch(inventoryCountLinesProvider(countId)).data ?? []);
  const toEmpty = useWatch(partsToEmptyProvider(countId)).data;
  // Each difference is isolated before the join, so that its text direction is settled apart from
  // its neighbours and the sentence around it.
  const list = lines.map((line) => isolate(signed(differenceOf(line)))).join(', ');
  // The number to empty has three cases: undefined adds no line, 0 adds the general warning, and 4
  // adds the warning with the number. The filter removes the false, undefined and 0 that the
  // conditions leave behind; a 0 would otherwise be printed as a line of its own.
  return (
    <Note size="m">
      {[
        lines.length > 0
          ? t(texts.listedDifferences, { count: format.quantity(lines.length), list })
          : !toEmpty && t(texts.nothingToCorrect),
        value !== undefined && t(texts.valueOfDifferences, { amount: format.money(value) }),
        toEmpty === 0 && t(texts.othersWillBeZero),
        toEmpty && t(texts.othersWillBeEmptied, { parts: t(partCount, { count: toEmpty }) }),
      ]
        .filter(Boolean)
        .join('\n')}
    </Note>
  );
}
