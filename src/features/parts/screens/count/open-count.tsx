/*
 * Runs the screen of a stock count. A part picked in the finder is recorded with one more piece
 * and then shown in `CountedPart`, where its quantity can be corrected; a row in `Differences`
 * shows its part there without counting anything. Everything is written through `record`, and the
 * screen gets the new quantities back from the watched lines rather than from the call. Finishing
 * or abandoning the count is left to `useClosing`.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { workplaceNameProvider } from '#core/shop/branch-names.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { FormActionBar } from '#core/ui/form/form-action-bar.tsx';
import { FormBody, formWidths } from '#core/ui/form/form-body.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { PartFinder } from '../../components/picker/part-finder.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { countablePartsTotalProvider, inventoryCountLinesProvider } from '../../data/counts/open-count.ts';
import { type Counted, recordCounted } from '../../data/counts/write-count.ts';
import { CountedPart } from './counted-part.tsx';
import { Differences } from './differences.tsx';
import * as texts from './texts.ts';
import { useClosing } from './use-closing.tsx';

/** A stock count in progress. Each scan adds one piece. */
export function OpenCount({ countId }: { countId: string }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  // Empty until the lines have loaded, so the page shows at once with no progress.
  const lines = useWatch(inventoryCountLinesProvider(countId)).data ?? [];
  const total = useWatch(countablePartsTotalProvider).data ?? 0;
  const branch = useWatch(workplaceNameProvider).data;
  // An object and not the bare id, because `CountedPart` scrolls into view when this reference
  // changes. Scanning the same part twice therefore scrolls twice.
  const [picked, setPicked] = useState<{ readonly partId: string }>();
  const { validate, cancel } = useClosing(countId);
  // Looked up in the live lines at each render, so it carries the latest quantity. Undefined
  // before the first pick, and as long as the picked part has no line yet; then no `CountedPart`
  // is shown.
  const current = lines.find((line) => line.partId === picked?.partId);

  /** Resolves to false if saving failed, after showing why. */
  async function record(partId: string, counted: Counted): Promise<boolean> {
    const writer = container.read(syncWriterProvider);
    try {
      // The `counted` value is either a step, such as `{ more: -1 }`, or a typed total, such as `{
      // total: 12 }`.
      await writer.transaction(recordCounted, { countId, partId, counted });
      return true;
    } catch (error) {
      showFailure(container, error, texts.notSaved);
      // Returned rather than thrown: `CountedPart` then keeps the typed quantity marked as
      // unsaved, and `countOneMore` leaves the previous part on display.
      return false;
    }
  }

  async function countOneMore({ id: partId }: PartSummary) {
    // Picks the part only after the piece is saved, so the part on display is not replaced by one
    // whose scan failed.
    if (await record(partId, { more: 1 })) setPicked({ partId });
  }

  // Compares counted parts, not pieces: 30 lines of 120 countable parts fill a quarter of the bar.
  // The bar stays at 0 while the total is 0, which avoids a division by zero, and stops at 1 if
  // there are more lines than countable parts.
  const progress = t(texts.progress, {
    count: format.quantity(lines.length),
    total: format.quantity(total),
  });
  // The `key` on `CountedPart` gives each part its own instance, so a half-typed quantity does not
  // carry over to the next part. Its `onCount` is bound to the id of that part, so a quantity
  // saved late still goes to the part it was typed for.
  return (
    <Page
      title={t(texts.stockCount)}
      actions={[
        { label: t(texts.cancelCount), intent: 'danger', onPress: cancel.run, testId: 'count-cancel' },
      ]}
      footer={
        <FormActionBar
          label={t(texts.validateCount)}
          intent="positive"
          loading={validate.busy}
          onPress={validate.run}
          testId="count-validate"
        />
      }
      bare
      maxWidth={formWidths[1]}
    >
      <FormBody>
        <PartFinder
          onPick={countOneMore}
          untracked={texts.notTracked}
          testIds={{
            search: 'count-scan',
            match: 'count-match',
            noMatch: 'count-no-match',
            notice: 'count-scan-error',
          }}
        />
        <Stack gap={2}>
          <span data-testid="count-progress">{progress}</span>
          <ProgressBar label={progress} value={total > 0 ? Math.min(1, lines.length / total) : 0} />
        </Stack>
        {current && (
          <CountedPart
            key={current.partId}
            line={current}
            branch={branch}
            picked={picked}
            onCount={(counted) => record(current.partId, counted)}
          />
        )}
        <Differences lines={lines} onPick={(partId) => setPicked({ partId })} />
      </FormBody>
    </Page>
  );
}
