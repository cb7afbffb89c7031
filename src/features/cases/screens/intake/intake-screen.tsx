import { mdiDelete } from '@mdi/js';
import { useEffect } from 'react';
import { useText } from '#core/l10n/language.ts';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Page } from '#core/ui/page/page.tsx';
import { useSaveShortcut } from '#core/ui/page/use-save-shortcut.ts';
import { asDuplicateSeed } from '../../data/intake/open-intake.ts';
import { newRepair } from '../../texts.ts';
import { IntakeBar } from './intake-bar.tsx';
import { IntakeContent } from './intake-content.tsx';
import { IntakeStepTabs } from './intake-step-tabs.tsx';
import { discardDraft } from './texts.ts';
import { useIntake } from './use-intake.ts';

interface IntakeScreenProps {
  /** Whose devices come in, where that is known. */
  customerId?: string | undefined;
  /** What the page was opened with: another repair to begin from, if anything. */
  prefill?: unknown;
}

/** Takes a customer's devices in: on one page, or step by step on a phone. */
export function IntakeScreen({ customerId, prefill }: IntakeScreenProps) {
  const t = useText();
  const intake = useIntake({ customerId, seed: asDuplicateSeed(prefill) });
  const inSteps = useFormFactor() === 'phone';
  const { opened, step, showStep, save } = intake;
  useSaveShortcut(save);
  // The page that follows is there before the repair is saved.
  useEffect(() => void import('./intake-success-screen.tsx').catch(() => {}), []);
  const discard = {
    label: t(discardDraft),
    icon: mdiDelete,
    intent: 'danger',
    onPress: intake.discard,
    testId: 'intake-discard',
  } as const;
  return (
    <Page
      title={t(newRepair)}
      maxWidth={formWidths[2]}
      actions={intake.isBlank ? [] : [discard]}
      extra={opened && inSteps && <IntakeStepTabs current={step} onStepSelected={showStep} />}
      footer={opened && <IntakeBar intake={intake} inSteps={inSteps} />}
      bare
    >
      {opened ? (
        // Another form begins with nothing of the former one.
        <IntakeContent key={opened.id} intake={intake} inSteps={inSteps} />
      ) : (
        <Skeleton variant="detail" count={3} padding={0} testId="intake-loading" />
      )}
    </Page>
  );
}
