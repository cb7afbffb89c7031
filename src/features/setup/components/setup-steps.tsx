/*
 * Lists steps of the guided set-up as rows that each open their step. The order comes from
 * `onboardingSteps`, and the label, path and test id are all derived from the step's code.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { onboardingSteps } from '../data/steps.ts';
import { setupPath } from '../paths.ts';
import { titles } from '../texts.ts';

const setup = text('Mise en place guidée', 'Guided set-up', 'الإعداد الموجّه');

/** Links to all steps of the set-up, for those that were skipped. */
export function SetupSteps() {
  const t = useText();
  const navigator = useNavigator();
  // `slice(0, -1)` drops the last step, 'team', which leaves shop, activity, currency_documents
  // and printing. A step appended to `onboardingSteps` would be dropped in its place.
  return (
    <Section title={t(setup)} testId="setup-steps">
      {onboardingSteps.slice(0, -1).map((step) => (
        <SectionRow
          key={step}
          label={t(titles[step])}
          onPress={() => navigator.push(setupPath(step))}
          testId={`setup-step-${step}`}
        />
      ))}
    </Section>
  );
}
