import type { ReactNode } from 'react';
import { Section } from '../layout/section.tsx';
import { FormGrid } from './form-grid.tsx';

interface FormSectionProps {
  title?: string;
  /** Shown at the end of the title's line. */
  end?: ReactNode;
  children: ReactNode;
  testId?: string;
}

/**
 * A titled group of fields.
 *
 *     <FormSection title={t(texts.contact)}>
 *       <PhoneField … />
 *       <TextField … />
 *       <FullWidth><TextField lines={3} … /></FullWidth>
 *     </FormSection>
 */
export function FormSection({ title, end, children, testId }: FormSectionProps) {
  return (
    <Section title={title} end={end} testId={testId}>
      <FormGrid>{children}</FormGrid>
    </Section>
  );
}
