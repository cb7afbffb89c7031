/*
 * Shows the intake sections either one step at a time or all together, and leads the user to what
 * needs correcting. The intake object decides which step is shown and counts the refused saves;
 * this code reacts to both after drawing.
 */
import { useEffect, useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { FormBody } from '#core/ui/form/form-body.tsx';
import { focusFirstProblem } from '#core/ui/form/use-problem-focus.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { CustomerSection } from './customer-section.tsx';
import { DetailsSection } from './details-section.tsx';
import { DevicesSection } from './devices-section.tsx';
import styles from './intake-content.module.css';
import { sections } from './texts.ts';
import type { Intake } from './use-intake.ts';

interface IntakeContentProps {
  intake: Intake;
  /** Shows one section at a time. */
  inSteps: boolean;
}

/** What is asked of a new repair, and what has to be corrected. */
export function IntakeContent({ intake, inSteps }: IntakeContentProps) {
  const { step, refusals } = intake;
  const content = useRef<HTMLDivElement>(null);
  // Depends on the count and not on the errors, so a second refusal for the same reasons moves the
  // focus again. Zero is left out, or the focus would jump as the form opens.
  useEffect(() => {
    if (refusals > 0) focusFirstProblem(content.current);
  }, [refusals]);
  return (
    <div ref={content}>
      <FormBody columns={2}>
        {inSteps ? <Step key={step} intake={intake} /> : <Sections intake={intake} />}
      </FormBody>
    </div>
  );
}

function Step({ intake }: { intake: Intake }) {
  const top = useRef<HTMLDivElement>(null);
  // Runs once per mount. The key that IntakeContent sets from the step mounts a new Step each
  // time, so each step starts at its top. React runs this effect before that of the parent, so
  // focusing a problem comes last.
  useEffect(() => void top.current?.scrollIntoView(), []);
  const Content = [CustomerSection, DevicesSection, DetailsSection][intake.step]!;
  return (
    <div ref={top} className={styles.step} data-testid={`intake-step-${intake.step}`}>
      <Content intake={intake} />
    </div>
  );
}

/** All at once: the customer and the details side by side where there is room, then the devices. */
function Sections({ intake }: { intake: Intake }) {
  const t = useText();
  return (
    <>
      <div className={styles.first}>
        <Section title={t(sections.customer)}>
          <CustomerSection intake={intake} />
        </Section>
        <Section title={t(sections.details)}>
          <DetailsSection intake={intake} />
        </Section>
      </div>
      <Section title={t(sections.devices)} open>
        <DevicesSection intake={intake} />
      </Section>
    </>
  );
}
