/*
 * Shows the shop's rules for signing in and locking the app, without a way to change them. The
 * values are watched settings: durations go through the shared `minutes` text, and yes/no rules
 * through `OnOff`, which turns a boolean into a word.
 */
import { allowBiometricSetting } from '#core/auth/biometric-unlock.ts';
import { autoLockMinutesSetting } from '#core/auth/idle-lock.ts';
import { pinBeforeSecretsSetting } from '#core/files/item-secrets/item-secret-api.ts';
import { useText } from '#core/l10n/language.ts';
import { minutes } from '#core/l10n/words.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { Setting } from '#core/shop/tenant-settings.ts';
import { SettingsGroup, SettingsValue } from '../../components/settings-group.tsx';
import { SettingsPage } from '../../components/settings-page.tsx';
import { webSessionSetting } from '../../data/shown-settings.ts';
import * as texts from './texts.ts';

/** The shop's rules for signing in and locking the app. */
export function SecuritySettingsScreen() {
  const t = useText();
  // An auto-lock of 0 is passed to `minutes` like any other number, so the hint in that row is
  // needed to say that 0 means never. The last group has a description but no rows, because the
  // second factor is chosen per account and there is no shop value to show.
  return (
    <SettingsPage section="security" readOnly onlyText>
      <SettingsGroup title={t(texts.appLock)} description={t(texts.sharedDevices)}>
        <SettingsValue
          label={t(texts.locksAfter)}
          value={t(minutes, { n: useWatch(autoLockMinutesSetting) })}
          hint={t(texts.locksAfterExplained)}
        />
        <OnOff label={t(texts.biometrics)} setting={allowBiometricSetting} />
      </SettingsGroup>
      <SettingsGroup title={t(texts.userSwitch)} description={t(texts.userSwitchExplained)}>
        <OnOff label={t(texts.pinBeforeSecrets)} setting={pinBeforeSecretsSetting} />
      </SettingsGroup>
      <SettingsGroup title={t(texts.webSession)}>
        <SettingsValue
          label={t(texts.signsOutAfter)}
          value={t(minutes, { n: useWatch(webSessionSetting) })}
        />
      </SettingsGroup>
      <SettingsGroup title={t(texts.secondFactor)} description={t(texts.secondFactorExplained)} />
    </SettingsPage>
  );
}

interface OnOffProps {
  label: string;
  setting: Setting<boolean>;
}

/**
 * Each row watches its own setting, so the screen only names the setting and never handles the
 * boolean. `setting` is taken out of the props first, so that `SettingsValue` receives just the
 * label and the finished text.
 */
function OnOff({ setting, ...row }: OnOffProps) {
  const t = useText();
  return <SettingsValue {...row} value={t(useWatch(setting) ? texts.on : texts.off)} />;
}
