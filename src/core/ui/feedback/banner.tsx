import {
  mdiAlertCircleOutline,
  mdiAlertOutline,
  mdiCheckCircleOutline,
  mdiClose,
  mdiInformationOutline,
} from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { close } from '#core/l10n/messages.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { type Action, IntentButton } from '../actions/intent-button.tsx';
import { Icon } from '../icon.tsx';
import styles from './banner.module.css';

export type BannerTone = 'info' | 'success' | 'warning' | 'danger' | 'neutral';

const icons = {
  info: mdiInformationOutline,
  success: mdiCheckCircleOutline,
  warning: mdiAlertOutline,
  danger: mdiAlertCircleOutline,
  neutral: mdiInformationOutline,
};

interface BannerProps {
  /** Line breaks are kept. */
  message: string;
  tone?: BannerTone;
  icon?: string;
  action?: Action;
  /** Says what a record is: people come across it as they read on, and heard of it when it was done. */
  isFact?: boolean;
  onDismiss?: () => void;
  dismissTestId?: string;
  testId?: string;
}

/**
 * A message within the page. Screen readers read it when it appears, errors at once.
 *
 *     <Banner tone="danger" message={errorText(save.error)} action={{ label: t(retry), onPress: save.run }} />
 */
export function Banner({
  message,
  tone = 'info',
  icon = icons[tone],
  action,
  isFact = false,
  onDismiss,
  dismissTestId,
  testId,
}: BannerProps) {
  const t = useText();
  return (
    <div className={styles.frame} data-testid={testId}>
      <div className={`${styles.banner} ${styles[tone]} ${action ? styles.withAction : ''}`}>
        <span className={styles.icon}>
          <Icon path={icon} />
        </span>
        <p className={styles.message} role={isFact ? undefined : tone === 'danger' ? 'alert' : 'status'}>
          {message}
        </p>
        {action && (
          <span className={styles.action}>
            <IntentButton {...action} intent="neutral" variant="transparent" />
          </span>
        )}
        {onDismiss && (
          <span className={styles.dismiss}>
            <IconButton label={t(close)} icon={mdiClose} onPress={onDismiss} testId={dismissTestId} />
          </span>
        )}
      </div>
    </div>
  );
}
