import { mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { casePartDevicesProvider, casePartLinesProvider } from '../../data/repair/case-part-lines.ts';
import { askForCaseParts } from '../../screens/repair/add-case-parts-dialog.tsx';
import { CasePartRow } from './case-part-row.tsx';
import * as texts from './texts.ts';

interface CasePartsSectionProps {
  caseId: string;
  /** The device that the parts are for. */
  caseItemId: string;
}

/** The parts that one device of a repair uses or will use, for those who may see parts. */
export function CasePartsSection(props: CasePartsSectionProps) {
  const maySee = useWatch(currentPermissionsProvider).has('parts.view');
  return maySee ? <CaseParts {...props} /> : null;
}

function CaseParts({ caseId, caseItemId }: CasePartsSectionProps) {
  const t = useText();
  const container = useContainer();
  const mayEdit = useWatch(currentPermissionsProvider).has('cases.edit');
  // What was handed back takes no more parts.
  const isHere = useWatch(casePartDevicesProvider(caseId)).data?.some(({ id }) => id === caseItemId);
  const lines = useWatch(casePartLinesProvider(caseId));
  const own = lines.data?.filter((line) => line.caseItemId === caseItemId);
  return (
    <Section
      title={t(texts.parts)}
      action={
        mayEdit &&
        isHere && {
          label: t(texts.addPart),
          icon: mdiPlus,
          onPress: () => askForCaseParts(container, caseId, caseItemId),
          testId: `case-parts-add-${caseItemId}`,
        }
      }
      testId={`case-parts-${caseItemId}`}
    >
      {!own && lines.status === 'loading' && (
        <Skeleton variant="list" count={2} padding={0} testId="case-parts-loading" />
      )}
      {!own && lines.status === 'error' && (
        <LoadErrorView
          detail={t(texts.notLoaded)}
          onRetry={() => container.refresh(casePartLinesProvider(caseId))}
          retryTestId="case-parts-load-retry"
          testId="case-parts-load-error"
        />
      )}
      {own?.map((line) => (
        <CasePartRow key={line.id} line={line} caseId={caseId} mayEdit={mayEdit} />
      ))}
    </Section>
  );
}
