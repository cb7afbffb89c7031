/*
 * Shows the sign-in page with two forms that take turns under one `AuthLayout`. The chosen mode
 * makes one form visible and hides the other, and the visible one hands its main button to the
 * layout through `AuthAction`. The layout gets no `actions` of its own here, so the button under
 * the fields comes from the forms alone.
 */
import { Activity, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { PasswordField } from '../fields/password-field.tsx';
import { SegmentedChoice } from '../fields/segmented-choice.tsx';
import { TextField } from '../fields/text-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { AuthAction } from './auth-action.tsx';
import { AuthLayout } from './auth-layout.tsx';

const signIn = text('Se connecter', 'Sign in', 'تسجيل الدخول');
const welcomeBack = text('Ravi de vous revoir.', 'Good to see you again.', 'سعداء برؤيتك مجددًا.');
const email = text('E-mail', 'E-mail', 'البريد الإلكتروني');
const password = text('Mot de passe', 'Password', 'كلمة المرور');
const forgotten = text('Mot de passe oublié ?', 'Forgot your password?', 'نسيت كلمة المرور؟');
const code = text('Code SMS', 'SMS code', 'رمز SMS');
const phoneNumber = text('Téléphone', 'Phone', 'الهاتف');
const sendCode = text('Recevoir le code', 'Send the code', 'إرسال الرمز');
const wrong = text('Mot de passe incorrect.', 'Wrong password.', 'كلمة المرور غير صحيحة.');

/**
 * No password is checked: pressing the button is enough to set `refused` and show the error at the
 * field. Each render makes a new button element, which `AuthAction` hands over again, so the
 * layout doesn't keep an outdated `onPress`.
 */
function SignInForm() {
  const t = useText();
  const [name, setName] = useState('amel@example.dz');
  const [secret, setSecret] = useState('Atelier-2026!');
  const [refused, setRefused] = useState(false);
  return (
    <>
      <TextField label={t(email)} value={name} onChange={setName} type="email" dir="ltr" required />
      <PasswordField
        label={t(password)}
        value={secret}
        onChange={setSecret}
        error={refused ? t(wrong) : undefined}
        isSecret
        required
        testId="password"
      />
      <AuthAction>
        <IntentButton label={t(signIn)} type="submit" size="xl" onPress={() => setRefused(true)} />
      </AuthAction>
    </>
  );
}

/**
 * Keeps its number in its own state, apart from the other form. Its button does nothing when
 * pressed; it is there to take the place of the sign-in button when the mode changes.
 */
function CodeForm() {
  const t = useText();
  const [phone, setPhone] = useState('');
  return (
    <>
      <TextField
        label={t(phoneNumber)}
        value={phone}
        onChange={setPhone}
        type="tel"
        dir="ltr"
        testId="phone"
      />
      <AuthAction>
        <IntentButton label={t(sendCode)} type="submit" size="xl" onPress={() => {}} />
      </AuthAction>
    </>
  );
}

export function AuthLayoutGallery() {
  const t = useText();
  // Drives both the choice and the two `Activity` elements, so exactly one form is visible. Hiding
  // a form runs its effect cleanups, which withdraws its button, before the effects of the newly
  // visible one hand over theirs. In the other order the layout would end up without a main
  // button.
  const [mode, setMode] = useState<'password' | 'code'>('password');
  return (
    <Sample name="sign-in" wide>
      <Screen>
        <PageContext value={{ canPop: true, isShown: () => true }}>
          <AuthLayout
            title={t(signIn)}
            subtitle={t(welcomeBack)}
            allowBack
            secondary={<IntentButton label={t(forgotten)} variant="transparent" onPress={() => {}} />}
          >
            <SegmentedChoice
              label={t(signIn)}
              value={mode}
              stretch
              onChange={setMode}
              options={[
                { value: 'password', label: t(password) },
                { value: 'code', label: t(code) },
              ]}
            />
            {/* The hidden form keeps what was typed into it. */}
            <Activity mode={mode === 'password' ? 'visible' : 'hidden'}>
              <SignInForm />
            </Activity>
            <Activity mode={mode === 'code' ? 'visible' : 'hidden'}>
              <CodeForm />
            </Activity>
          </AuthLayout>
        </PageContext>
      </Screen>
    </Sample>
  );
}
