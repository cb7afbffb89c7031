/*
 * Lists the parts of one device and lets members who may edit cases add more. The outer component
 * checks whether parts may be seen, and the inner one watches the lines of the whole repair and
 * narrows them down to the device. New parts are asked for in a dialog, which gets both the repair
 * and the device.
 */
import { mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { casePartLinesProvider } from '../../data/repair/case-part-lines.ts';
import { askForCaseParts } from '../../screens/repair/add-case-parts-dialog.tsx';
import { CasePartRow } from './case-part-row.tsx';
import * as texts from './texts.ts';

interface CasePartsSectionProps {
  caseId: string;
  /** The device that the parts are for. */
  caseItemId: string;
  /** The repair is over. Its parts can still be corrected; its invoice stays. */
  isOver: boolean;
}

/** The parts planned for or used in one device, for members who may see parts. */
export function CasePartsSection(props: CasePartsSectionProps) {
  // The check has a component of its own because hooks cannot be skipped: inside `CaseParts` the
  // lines would be watched even for members who may not see them.
  const maySee = useWatch(currentPermissionsProvider).has('parts.view');
  return maySee ? <CaseParts {...props} /> : null;
}

function CaseParts({ caseId, caseItemId, isOver }: CasePartsSectionProps) {
  const t = useText();
  const container = useContainer();
  const mayEdit = useWatch(currentPermissionsProvider).has('cases.edit');
  const lines = useWatch(casePartLinesProvider(caseId)).data;
  // Stays undefined as long as there are no lines to filter, which is not the same as an empty
  // list: undefined shows the view for missing data, empty means that this device has no parts.
  const own = lines?.filter((line) => line.caseItemId === caseItemId);
  // Without parts, a finished repair offers a reader nothing to see or do. The comparison is false
  // while `own` is undefined, so the section stays until the lines are known.
  if (isOver && !mayEdit && own?.length === 0) return null;
  return (
    <Section
      title={t(texts.parts)}
      action={
        mayEdit && {
          label: t(texts.addPart),
          icon: mdiPlus,
          onPress: () => askForCaseParts(container, caseId, caseItemId),
          testId: `case-parts-add-${caseItemId}`,
        }
      }
      testId={`case-parts-${caseItemId}`}
    >
      {!own && (
        <NoDataView
          of={casePartLinesProvider(caseId)}
          skeleton={{ variant: 'list', count: 2, testId: 'case-parts-loading' }}
          failed={{
            detail: t(texts.notLoaded),
            retryTestId: 'case-parts-load-retry',
            testId: 'case-parts-load-error',
          }}
        />
      )}
      {own?.map((line, place) => (
        <CasePartRow
          key={line.id}
          line={line}
          place={place}
          caseId={caseId}
          mayEdit={mayEdit}
          isOver={isOver}
        />
      ))}
    </Section>
  );
}
