/*
 * Shows a small dialog for a scanned repair that is closed, with its closing date, status,
 * customer and device. Its buttons only close it with an answer, 'open' or 'reopen'; the scan page
 * that shows it then does the navigating or reopening.
 */
import { mdiReplay } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { caseStatuses } from '#core/codes/cases.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { DialogMessage } from '#core/ui/modal/dialog-message.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type CaseSummary, caseDeviceLine, caseDisplayReference } from '../../data/case-summary.ts';
import { mayReopen } from '../../data/workflow/case-moves.ts';
import { closedOn, openRepair, reopen } from '../../texts.ts';
import { closedTitle } from './texts.ts';

/**
 * Warns that a scanned repair is closed, before somebody works on it. Resolves to what the member wants to do with it.
 */
export function ClosedCaseNotice({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  // These two answers must match the ones the scan page compares with. If the notice ends without
  // either, that page does nothing more.
  const close = useClose<'open' | 'reopen'>();
  // Depends on both the repair and the member's permissions. Since the permissions are watched,
  // the buttons follow if they change while the notice is open.
  const canReopen = mayReopen(repair, useWatch(currentPermissionsProvider));
  const { closedAt, status, customerName } = repair;
  // A closed repair may lack a closing date; the sentence then shows a dash in its place.
  const date = closedAt === null ? '—' : format.date(closedAt);
  return (
    <ModalScaffold
      title={t(closedTitle, { reference: isolate(caseDisplayReference(repair)) })}
      showCancel={false}
      {...(canReopen
        ? {
            primaryLabel: t(reopen),
            primaryIcon: mdiReplay,
            // With reopening allowed, it takes the main button and opening moves to the outlined
            // one beside it.
            onPrimary: () => close('reopen'),
            testIds: { primary: 'scan-closed-reopen' },
            actions: (
              <IntentButton
                label={t(openRepair)}
                variant="outline"
                onPress={() => close('open')}
                testId="scan-closed-open"
              />
            ),
          }
        : {
            primaryLabel: t(openRepair),
            // Without it, opening becomes the main button. It keeps the test id it has in the
            // other case, so a test finds it either way.
            onPrimary: () => close('open'),
            testIds: { primary: 'scan-closed-open' },
          })}
    >
      <DialogMessage>
        <Stack gap={1} testId="scan-closed">
          <p>{t(closedOn, { date, status: t(caseStatuses.labels[status]) })}</p>
          <Note size="m">
            <bdi>{customerName}</bdi> · <bdi>{caseDeviceLine(repair)}</bdi>
          </Note>
        </Stack>
      </DialogMessage>
    </ModalScaffold>
  );
}
