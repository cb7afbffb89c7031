import { Banner } from '../feedback/banner.tsx';
import { FormErrorBanner } from '../feedback/form-error-banner.tsx';
import type { AnyForm } from './any-form.ts';

interface FormMessageProps {
  form: AnyForm;
  /** Adds the number of fields that have to be corrected, for forms that are longer than the screen. */
  countsFields?: boolean;
  testId?: string | undefined;
}

/** Why a form was not saved. It is right above the buttons, so that it is visible from every part of the form. */
export function FormMessage({ form, countsFields = false, testId = 'form-error-summary' }: FormMessageProps) {
  const { failure, problems, others } = form.messages();
  if (form.busy) return null;
  if (failure) return <Banner tone="danger" message={failure} testId={testId} />;
  return <FormErrorBanner count={countsFields ? problems : 0} messages={others} testId={testId} />;
}
