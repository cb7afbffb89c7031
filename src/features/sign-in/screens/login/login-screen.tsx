/*
 * Lays out the login page as two tabs, one for each way to sign in, with a link to sign-up beside
 * them. It keeps no sign-in state: each form holds its own values, sends its own request and
 * finishes the sign-in itself.
 */
import type { ReactNode } from 'react';
import { passwordLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { Tabs } from '#core/ui/layout/tabs.tsx';
import { signupPhonePath } from '../../paths.ts';
import { createAccount, smsCode } from '../../texts.ts';
import { CodeLoginForm } from './code-login-form.tsx';
import styles from './login-screen.module.css';
import { PasswordLoginForm } from './password-login-form.tsx';
import { noAccountYet, welcomeBack } from './texts.ts';

/** Signs a member in with their phone number, and a password or a code sent by SMS. */
export function LoginScreen() {
  const t = useText();
  const navigator = useNavigator();
  return (
    <AuthLayout
      title={t(welcomeBack)}
      allowBack
      secondary={
        <p className={styles.noAccount}>
          {t(noAccountYet)}
          <IntentButton
            label={t(createAccount)}
            variant="transparent"
            onPress={() => navigator.go(signupPhonePath)}
          />
        </p>
      }
    >
      <Tabs
        tabs={[
          { id: 'password', label: t(passwordLabel), content: inForm(<PasswordLoginForm />) },
          { id: 'code', label: t(smsCode), content: inForm(<CodeLoginForm />) },
        ]}
      />
    </AuthLayout>
  );
}

/**
 * Gives both tabs the same form styling. A const is enough although it stands below the component,
 * because LoginScreen reads it on render, after the module has been evaluated.
 */
const inForm = (fields: ReactNode) => <div className={styles.form}>{fields}</div>;
