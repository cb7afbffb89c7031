import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import type { AnyForm } from '#core/ui/form/any-form.ts';

/** The error of a form, shown below its fields. Fields show their own errors. */
export function FormErrorText({ form }: { form: AnyForm }) {
  const { failure, others } = form.messages();
  return <AuthErrorText text={[failure, ...others].filter(Boolean).join('\n') || undefined} />;
}
