import { caseStatuses } from '#core/codes/cases.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type CaseSummary, caseDeviceLine, caseDisplayReference } from '../../data/case-summary.ts';
import { openRepair } from '../../texts.ts';
import { closedOn, closedTitle } from './texts.ts';

/** Says that a scanned repair is over, before somebody works on it. Closes with true to open it all the same. */
export function ClosedCaseNotice({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  const close = useClose<boolean>();
  const { closedAt, status, customerName } = repair;
  const date = closedAt === null ? '—' : format.date(closedAt);
  return (
    <ModalScaffold
      title={t(closedTitle, { reference: isolate(caseDisplayReference(repair)) })}
      primaryLabel={t(openRepair)}
      onPrimary={() => close(true)}
      showCancel={false}
      testIds={{ primary: 'scan-closed-open' }}
    >
      <Stack gap={1} testId="scan-closed">
        <p>{t(closedOn, { date, status: t(caseStatuses.labels[status]) })}</p>
        <Note size="m">
          <bdi>{customerName}</bdi> · <bdi>{caseDeviceLine(repair)}</bdi>
        </Note>
      </Stack>
    </ModalScaffold>
  );
}
