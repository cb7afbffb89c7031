import { Banner } from '../feedback/banner.tsx';
import { FormErrorBanner } from '../feedback/form-error-banner.tsx';
import type { AnyForm } from './any-form.ts';

interface FormMessageProps {
  form: AnyForm;
  /** Says also how many fields have to be corrected, for a form that is longer than the screen. */
  countsFields?: boolean;
  testId?: string | undefined;
}

/** Why a form was not saved. Stands right above its buttons: there it is seen, whatever part of the form shows. */
export function FormMessage({ form, countsFields = false, testId = 'form-error-summary' }: FormMessageProps) {
  const { failure, problems, others } = form.messages();
  if (form.busy) return null;
  if (failure) return <Banner tone="danger" message={failure} testId={testId} />;
  return <FormErrorBanner count={countsFields ? problems : 0} messages={others} testId={testId} />;
}
