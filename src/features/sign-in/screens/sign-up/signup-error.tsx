import { ApiError } from '#core/api/api-error.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import type { AnyForm } from '#core/ui/form/any-form.ts';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { loginPath } from '../../paths.ts';
import { signInLabel } from '../../texts.ts';

/** What went wrong with signing up, and the way in for whoever turns out to have an account already. */
export function SignupError({ form }: { form: AnyForm & { readonly failure: unknown } }) {
  const t = useText();
  const navigator = useNavigator();
  const { failure } = form;
  const hasAccount = failure instanceof ApiError && failure.code === 'phone_already_registered';
  return (
    <>
      <FormErrorText form={form} />
      {hasAccount && (
        <IntentButton label={t(signInLabel)} variant="transparent" onPress={() => navigator.go(loginPath)} />
      )}
    </>
  );
}
