import { mdiCheck } from '@mdi/js';
import { useContext, useEffect } from 'react';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { type Draft, useDraft } from '#core/ui/form/use-draft-form.ts';
import { Beside } from '#core/ui/layout/beside.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import { emptyIntake, type IntakeFormState } from '../../data/intake/intake-form-state.ts';
import { asDuplicateSeed, openIntake } from '../../data/intake/open-intake.ts';
import { newRepair } from '../../texts.ts';
import { CustomerSection } from './customer-section.tsx';
import { DetailsSection } from './details-section.tsx';
import { DevicesSection } from './devices-section.tsx';
import * as texts from './texts.ts';
import { useIntakeForm } from './use-intake-form.ts';

interface IntakeScreenProps {
  /** The customer, if the page was opened for one. */
  customerId?: string | undefined;
  /** The page's state: another repair to copy, if there is one. */
  prefill?: unknown;
}

/** The form for a new repair, on one page or, on a phone, step by step. */
export function IntakeScreen({ customerId, prefill }: IntakeScreenProps) {
  const t = useText();
  const container = useContainer();
  const pageId = useContext(PageContext)?.id;
  const begin = () => ({ ...emptyIntake(), pageId });
  const draft = useDraft(intakeDraftStoreProvider, begin, (drafts) => {
    const read = container.read(appDatabaseProvider);
    const { tenantId } = container.read(syncSessionProvider)!;
    return openIntake({ read, tenantId, drafts }, { customerId, seed: asDuplicateSeed(prefill), pageId });
  });
  // On a phone, only the second step shows them. Read anew by then, the usual faults would stand in their place for a moment.
  useWatch(commonProblemsProvider);
  // Loads the next page in advance, so that it opens at once after saving.
  useEffect(() => void import('./intake-success-screen.tsx').catch(() => {}), []);
  if (draft) return <Intake key={draft.form.id} draft={draft} />;
  return (
    <Page title={t(newRepair)} maxWidth={formWidths[2]} bare>
      <Skeleton variant="detail" count={3} padding={0} testId="intake-loading" />
    </Page>
  );
}

IntakeScreen.reads = () => [deviceCategoriesProvider, commonProblemsProvider];

function Intake({ draft }: { draft: Draft<IntakeFormState> }) {
  const t = useText();
  const form = useIntakeForm(draft);
  const customer = <CustomerSection form={form} />;
  const devices = <DevicesSection form={form} />;
  const details = <DetailsSection form={form} />;
  return (
    <FormPage
      name="intake"
      title={t(newRepair)}
      form={form}
      columns={2}
      saveLabel={t(form.busy ? texts.saving : texts.saveRepair)}
      saveIcon={mdiCheck}
      testIds={{ save: 'intake-submit', cancel: 'intake-cancel' }}
      steps={[
        { title: t(texts.sections.customer), content: customer },
        { title: t(texts.sections.devices), content: devices },
        { title: t(texts.summary), content: details },
      ]}
    >
      <Beside side={<Section title={t(texts.sections.details)}>{details}</Section>} inSight>
        <Section title={t(texts.sections.customer)}>{customer}</Section>
        <Section title={t(texts.sections.devices)} open>
          {devices}
        </Section>
      </Beside>
    </FormPage>
  );
}
