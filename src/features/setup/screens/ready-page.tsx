/*
 * Shows the closing page of the set-up, with one button that leads to the start of the app. It
 * saves nothing itself: the wizard shows it when it has no step, either after the last one or
 * because the set-up was already completed.
 */
import { mdiPartyPopper } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { Icon } from '#core/ui/icon.tsx';
import * as texts from '../texts.ts';
import styles from './ready-page.module.css';

export function ReadyPage() {
  const t = useText();
  const navigator = useNavigator();
  return (
    <AuthLayout
      title={t(texts.ready)}
      actions={
        <IntentButton
          type="submit"
          size="xl"
          label={t(texts.toDashboard)}
          onPress={() => navigator.go('/')}
          testId="setup.done"
        />
      }
    >
      <span className={styles.picture}>
        <Icon path={mdiPartyPopper} size={72} />
      </span>
    </AuthLayout>
  );
}
