/*
 * Lets a signed-out person pick a language and then sign up or sign in. A tile sets the language
 * through the container, and the tile of the current one is marked. If a reason for the sign-out
 * is known, a banner above the languages tells it. Creating an account starts from an emptied
 * sign-up flow.
 */
import { mdiCheckCircle } from '@mdi/js';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { languageNames } from '#core/l10n/messages.ts';
import { setLanguage } from '#core/l10n/screen-language.ts';
import { languages, text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { tagline } from '#core/ui/auth/brand-panel.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Tile } from '../components/tile.tsx';
import { setSignup } from '../data/signup-flow.ts';
import { whySignedOutProvider } from '../data/why-signed-out.ts';
import { loginPath, signupPhonePath } from '../paths.ts';
import { createAccount, signInLabel } from '../texts.ts';
import styles from './welcome-screen.module.css';

/**
 * Like the other texts, it is shown in the current language only, and follows the tile that is
 * pressed.
 */
const chooseLanguage = text(
  'Choisissez votre langue pour commencer.',
  'Choose your language to get started.',
  'اختر لغتك للبدء.',
);

/** The first page for people who are not signed in. */
export function WelcomeScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const current = useLanguage();
  // Holds a text to translate, or nothing, in which case the banner is left out.
  const why = useWatch(whySignedOutProvider);
  const signUp = () => {
    // Clears the phone, challenge and ticket of an earlier attempt, so that the new one cannot go
    // on with them. An empty flow also differs from an undefined one: the code and account pages
    // answer it by going to the phone page. It is done before the push, so the next page starts
    // with it.
    setSignup(container, {});
    void navigator.push(signupPhonePath);
  };
  return (
    <AuthLayout
      title="Tolvanix"
      subtitle={t(tagline)}
      actions={
        <IntentButton label={t(createAccount)} size="xl" onPress={signUp} testId="auth.welcome.signup" />
      }
      secondary={
        <div className={styles.signIn}>
          <IntentButton
            label={t(signInLabel)}
            variant="outline"
            size="xl"
            onPress={() => void navigator.push(loginPath)}
            testId="auth.welcome.login"
          />
        </div>
      }
    >
      {why && <Banner message={t(why)} testId="auth.welcome.why" />}
      <p>{t(chooseLanguage)}</p>
      {languages.map((language) => (
        <Tile
          key={language}
          title={t(languageNames[language])}
          selected={language === current}
          end={language === current && <Icon path={mdiCheckCircle} />}
          onPress={() => setLanguage(container, language)}
          testId={`auth.welcome.lang.${language}`}
        />
      ))}
    </AuthLayout>
  );
}
