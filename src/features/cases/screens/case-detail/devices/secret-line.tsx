import { mdiLockClock, mdiLockOutline, mdiLockReset } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { caseSecretItemsProvider } from '#core/files/item-secrets/case-secret-items.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { showCode } from '../../../components/unlock/texts.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { casePendingSecretsProvider } from '../../../data/detail/pending-secrets.ts';
import { retypeUnlockSecret } from './retype-unlock-secret.tsx';
import styles from './secret-line.module.css';
import * as texts from './texts.ts';
import { showUnlockSecret } from './unlock-secret.tsx';

/** Says whether the unlock code of a device is known. Members with the right to see it can open it. */
export function SecretLine({ repair, device }: { repair: CaseSummary; device: CaseDevice }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const maySee = permissions.has('cases.view_secrets') && !repair.demo;
  const mayStore = permissions.has('cases.create') || permissions.has('cases.edit');
  const savedOf = useWatch(caseSecretItemsProvider(repair.id)).data?.get(device.id);
  const pending = useWatch(casePendingSecretsProvider(repair.id)).data?.get(device.id);
  const key = `case-item-${device.itemIndex}`;
  if (savedOf) {
    return (
      <div className={styles.line} data-testid={`${key}-secret`}>
        <State icon={mdiLockOutline} label={t(texts.secretSaved)} />
        {maySee && (
          <IntentButton
            label={t(showCode)}
            variant="subtle"
            size="m"
            onPress={() => showUnlockSecret(container, repair.id, savedOf)}
            testId={`${key}-reveal`}
          />
        )}
      </div>
    );
  }
  if (!pending) return null;
  return (
    <div className={styles.line} data-testid={`${key}-secret-pending`}>
      <State
        icon={pending === 'refused' ? mdiLockReset : mdiLockClock}
        label={t(texts.secretStates[pending])}
      />
      {pending === 'refused' && mayStore && (
        <IntentButton
          label={t(texts.retypeCode)}
          variant="subtle"
          size="m"
          onPress={() => retypeUnlockSecret(container, device.id)}
          testId={`${key}-retype`}
        />
      )}
    </div>
  );
}

function State({ icon, label }: { icon: string; label: string }) {
  return (
    <span className={styles.state}>
      <Icon path={icon} />
      {label}
    </span>
  );
}
