/*
 * Draws the line about a device's unlock code in one of three forms: saved, not yet accepted by
 * the server, or missing. It looks the device up in two watched maps, the saved codes of the case
 * and the unsent ones, and a saved code takes precedence. Rights, the status of the repair and
 * whether it is a demo then decide which buttons appear. The buttons only open dialogs; the line
 * changes when the watched data does.
 */
import { mdiLockClock, mdiLockOutline, mdiLockPlusOutline, mdiLockReset, mdiPencilOutline } from '@mdi/js';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { caseSecretItemsProvider } from '#core/files/item-secrets/case-secret-items.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { showCode } from '../../../components/unlock/texts.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { casePendingSecretsProvider } from '../../../data/detail/pending-secrets.ts';
import { intakeFamilyOf } from '../../../data/intake/device-families.ts';
import styles from './secret-line.module.css';
import * as texts from './texts.ts';
import { replaceUnlockSecret, retypeUnlockSecret, typeUnlockSecret } from './type-unlock-secret.tsx';
import { showUnlockSecret } from './unlock-secret.tsx';

interface SecretLineProps {
  repair: CaseSummary;
  device: CaseDevice;
}

/** Says whether the unlock code of a device is known. Members with the right to see it can open it. */
export function SecretLine({ repair, device }: SecretLineProps) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  // In a demo repair no code can be opened, replaced or added, whatever the member's rights, since
  // all three depend on this flag.
  const maySee = permissions.has('cases.view_secrets') && !repair.demo;
  // Either right is enough: the one for creating cases or the one for editing them.
  const mayStore = permissions.has('cases.create') || permissions.has('cases.edit');
  // Both maps are undefined until their data is there, which differs from a loaded map without
  // this device. The missing-code branch below relies on that difference.
  const saved = useWatch(caseSecretItemsProvider(repair.id)).data;
  const unsent = useWatch(casePendingSecretsProvider(repair.id)).data;
  // The map leads from the device's id to the value under which its code is revealed. Replacing a
  // code goes by `device.id` instead, so the two must not be swapped.
  const savedOf = saved?.get(device.id);
  const pending = unsent?.get(device.id);
  const key = `case-item-${device.itemIndex}`;
  // Checked before the unsent codes: a device found in both maps is shown as saved.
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
        {maySee && mayStore && !isClosedStatus(repair.status) && (
          <IconButton
            label={t(texts.retypeCode)}
            icon={mdiPencilOutline}
            intent="primary"
            size="m"
            onPress={() => replaceUnlockSecret(container, repair.id, device.id)}
            testId={`${key}-replace-secret`}
          />
        )}
      </div>
    );
  }
  // Typing is offered only once both maps have loaded. Otherwise the button would flash up for a
  // device whose code is merely not read yet, and a second code could be entered for it.
  if (!pending) {
    return (
      <MissingCode
        repair={repair}
        device={device}
        mayType={maySee && mayStore && saved !== undefined && unsent !== undefined}
      />
    );
  }
  // Here the code is either refused or waiting. Only a refused one can be typed again, and that
  // takes the right to store but not the right to see, as the dialog starts empty and shows
  // nothing of the old code.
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

/** Lets members who may see codes type one that was forgotten, or lost as the app was locked during the intake. */
function MissingCode({ repair, device, mayType }: SecretLineProps & { mayType: boolean }) {
  const t = useText();
  const container = useContainer();
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  // The icon of the device's category determines the family. While the categories load, or if the
  // category is not among them, the lookup gets undefined.
  const family = intakeFamilyOf(categories.find(({ id }) => id === device.deviceCategoryId)?.icon);
  const tenantId = useWatch(syncSessionProvider)?.tenantId;
  // Shows nothing if the kind of device has no code, the repair is closed, or no session gives a
  // tenant. The check stands after the hooks because React needs them to run in the same order on
  // each render.
  if (!mayType || !family.hasSecret || isClosedStatus(repair.status) || tenantId === undefined) return null;
  // The tenant comes from the session, so the new code is filed under the tenant signed in at this
  // moment.
  const place = { tenantId, caseId: repair.id, caseItemId: device.id };
  return (
    <div className={styles.line}>
      <IntentButton
        label={t(texts.typeCode)}
        icon={mdiLockPlusOutline}
        intent="neutral"
        variant="subtle"
        size="m"
        onPress={() => typeUnlockSecret(container, place)}
        testId={`case-item-${device.itemIndex}-type-secret`}
      />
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
