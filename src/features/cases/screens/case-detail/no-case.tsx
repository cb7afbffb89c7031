/*
 * Fills the place of a repair's details by giving `NoDataView` the provider of that repair and a
 * view for each case: a skeleton while loading, an error with a retry, and a "not found" message.
 * `name` only prefixes the test ids, so `case` gives `case-loading` and `case-not-found`.
 */
import { mdiWrenchOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import * as texts from './texts.ts';

/** Shown while a repair loads, and when there is none that this member may see. */
export function NoCase({ caseId, name }: { caseId: string; name: string }) {
  const t = useText();
  return (
    <NoDataView
      of={caseDetailProvider(caseId)}
      skeleton={{ variant: 'detail', count: 3, testId: `${name}-loading` }}
      failed={{
        detail: t(texts.loadFailed),
        retryTestId: `${name}-load-retry`,
        testId: `${name}-load-error`,
      }}
      missing={
        <StateView
          icon={mdiWrenchOutline}
          title={t(texts.notFound)}
          message={t(texts.notFoundDetail)}
          testId={`${name}-not-found`}
        />
      }
    />
  );
}
