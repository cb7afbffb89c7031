/*
 * Shows how the member unlocks this device and after how long it locks, and stores changes at
 * once, without a save button. The biometric switch and the lock delay write to the member's
 * record in the device's user list; watching that list brings the new values back into the
 * controls. The PIN has its own dialog, and the lock delay can be set only once there is a PIN or
 * biometric unlock.
 */
import { allowBiometricSetting } from '#core/auth/biometric-unlock.ts';
import type { DeviceUser } from '#core/auth/device-user.ts';
import { deviceUserListProvider, deviceUsersProvider, findDeviceUser } from '#core/auth/device-users.ts';
import { autoLockMinutesSetting } from '#core/auth/idle-lock.ts';
import type { SessionUser } from '#core/auth/session.ts';
import { unlockReason } from '#core/auth/texts.ts';
import { biometricsProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { none } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { sessionsAndDevices } from '../../components/device-texts.ts';
import { ownDevicesPath } from '../../paths.ts';
import * as texts from '../../texts.ts';
import { PinDialog } from '../dialogs/pin-dialog.tsx';
import styles from './device-security-section.module.css';
import { lockChoices } from './lock-choices.ts';

/**
 * Asks the device once for all who watch it, and again if the biometrics provider changes. A
 * device without biometrics counts as false.
 */
const canReadFingersProvider = live(
  'canReadFingers',
  async (ref) => (await ref.watch(biometricsProvider)?.isAvailable()) ?? false,
);

/** How the member unlocks this device, and when it locks. */
export function DeviceSecuritySection({ user }: { user: SessionUser }) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // Undefined if this device has no record of the member. The section then shows no PIN,
  // biometrics off and no delay of their own.
  const member = findDeviceUser(useWatch(deviceUsersProvider), user.id);
  // A PIN counts only if the device can check it and it has not been disabled, so a stored
  // verifier alone is not enough.
  const hasPin = member?.pinVerifier !== undefined && !member.pinDisabled;
  // Lays the change over the current record and keeps its other fields. If there is no record,
  // `record &&` passes undefined on, so a half-filled one is never made.
  const update = (change: Partial<DeviceUser>) =>
    container.read(deviceUserListProvider).update(user.id, (record) => record && { ...record, ...change });

  async function changePin(): Promise<void> {
    // Gives true only when the PIN was set; leaving the dialog otherwise shows no message.
    const saved = await showModal<boolean>(container, <PinDialog />, { size: 's' });
    if (saved) showSnack(container, t(texts.pinSaved));
  }

  return (
    <Section title={t(texts.deviceSecurity)} testId="users.profile.device_security">
      <SectionRow
        label={t(texts.quickPin)}
        detail={t(hasPin ? texts.pinActive : texts.pinAbsent)}
        end={
          <IntentButton
            label={t(hasPin ? texts.changePin : texts.choosePin)}
            variant="outline"
            size="m"
            onPress={changePin}
          />
        }
        testId="users.profile.pin"
      />
      <BiometricSwitch
        checked={member?.biometricEnabled ?? false}
        onChange={(biometricEnabled) => update({ biometricEnabled })}
      />
      <LockDelay
        value={member?.autoLockMinutes}
        onChange={(autoLockMinutes) => update({ autoLockMinutes })}
        canLock={hasPin || (member?.biometricEnabled ?? false)}
      />
      <SectionRow
        label={t(texts.twoSteps)}
        detail={t(texts.managedOnWeb)}
        end={t(user.twoFactorEnabled ? texts.on : texts.off)}
      />
      <SectionRow
        label={t(sessionsAndDevices)}
        onPress={() => navigator.push(ownDevicesPath)}
        testId="users.profile.devices"
      />
    </Section>
  );
}

interface BiometricSwitchProps {
  checked: boolean;
  /**
   * Called with true only after the member has passed the biometric check.
   */
  onChange: (checked: boolean) => unknown;
}

/** Hidden if the device has no biometric unlock, or the shop does not allow it. */
function BiometricSwitch({ checked, onChange }: BiometricSwitchProps) {
  const t = useText();
  // All four hooks have to stay above the early return, as React needs them in the same order at
  // each render.
  const biometrics = useWatch(biometricsProvider);
  // Undefined until the device has answered, so the switch stays hidden until then.
  const isAvailable = useWatch(canReadFingersProvider).data;
  const isAllowed = useWatch(allowBiometricSetting);
  if (!biometrics || !isAvailable || !isAllowed) return null;

  // Turning on asks for the finger or face first, and a failed or aborted check leaves the record
  // as it was. Turning off needs no check. The switch follows `checked`, so it moves only when the
  // record does.
  async function change(turnOn: boolean): Promise<void> {
    const passed = !turnOn || (await biometrics!.authenticate(t(unlockReason)).catch(() => false));
    if (passed) await onChange(turnOn);
  }

  // The device's kind of biometrics chooses the words, so the switch names what the member really
  // uses.
  const { label, detail } = texts.biometrics[biometrics.kind];
  return (
    <Switch
      label={t(label)}
      detail={t(detail)}
      checked={checked}
      onChange={change}
      testId="users.profile.biometric"
    />
  );
}

interface LockDelayProps {
  /**
   * The member's own delay in minutes, or undefined to follow the shop.
   */
  value: number | undefined;
  onChange: (minutes: number | undefined) => unknown;
  /**
   * False without a PIN or biometric unlock. The field is then disabled and its helper text says
   * what is needed.
   */
  canLock: boolean;
}

function LockDelay({ value, onChange, canLock }: LockDelayProps) {
  const t = useText();
  const shopMinutes = useWatch(autoLockMinutesSetting);
  // With 10 minutes set by the shop, this gives 1, 2 and 5: the choice of 10 is left out because
  // the shop's own option covers it. With 0 it gives all six.
  const choices = lockChoices(shopMinutes);
  const own = choices.map((minutes) => ({ value: minutes, label: t(texts.minutes, { n: minutes }) }));
  // The label of the option that stands for undefined. Below 1 the shop sets no delay, and the
  // option reads as none.
  const shop = shopMinutes > 0 ? t(texts.shopSetting, { n: shopMinutes }) : t(none);
  // A stored delay that is no longer on offer shows as the shop's option: with 15 stored and 10
  // set by the shop, `find` gives undefined. The record itself keeps its 15 until the member
  // chooses anew.
  return (
    <div className={styles.lock}>
      <SelectField<number | undefined>
        label={t(texts.lockAfter)}
        helper={t(canLock ? texts.lockShorter : texts.lockNeedsPin)}
        value={choices.find((minutes) => minutes === value)}
        onChange={onChange}
        options={[{ value: undefined, label: shop }, ...own]}
        disabled={!canLock}
        testId="users.profile.auto_lock"
      />
    </div>
  );
}
