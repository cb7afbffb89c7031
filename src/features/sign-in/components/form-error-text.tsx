import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import type { AnyForm } from '#core/ui/form/any-form.ts';

/** Why the form of one of these pages was not taken. Stands below the fields, which tell their own problems. */
export function FormErrorText({ form }: { form: AnyForm }) {
  const { failure, others } = form.messages();
  return <AuthErrorText text={[failure, ...others].filter(Boolean).join('\n') || undefined} />;
}
