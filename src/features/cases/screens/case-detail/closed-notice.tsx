/*
 * Shows a lock banner for a repair whose status counts as closed, and nothing for one that is
 * still running.
 */
import { mdiLockOutline } from '@mdi/js';
import { caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import type { CaseSummary } from '../../data/case-summary.ts';
import * as texts from './texts.ts';

/** Says how and when a repair ended, once it has. */
export function ClosedNotice({ repair: { closedAt, status } }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  if (!isClosedStatus(status)) return null;
  // A closed repair can lack a closing time. The plain text is used then, so that `format.date` is
  // not handed null.
  const message =
    closedAt === null
      ? t(texts.closed)
      : t(texts.closedOn, { date: format.date(closedAt), status: t(caseStatuses.labels[status]) });
  return <Banner isFact tone="neutral" icon={mdiLockOutline} message={message} testId="case-read-only" />;
}
