/*
 * Shows the signed-in devices and lets the viewer end their access. The screen holds the choice
 * between own and shop devices and passes it to `DeviceList`, which watches the matching provider
 * and draws loading, error, empty or filled state. A button in a row opens the dialog through
 * `revokeDevice`; if that returns true, the list is fetched again, as the API keeps no copy to
 * update.
 */
import { mdiDevices } from '@mdi/js';
import { useState } from 'react';
import { mayAny } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { family, live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { DeviceRow, useDeviceFacts } from '../../components/device-row.tsx';
import * as texts from '../../components/device-texts.ts';
import { revokeDevice } from '../../components/revoke-dialog.tsx';
import { devicesApiProvider } from '../../data/devices-api.ts';

/**
 * Selects the API call and is also the key of the provider, and its values are those of the choice
 * on the screen.
 */
type Whose = 'own' | 'shop';

/**
 * Makes a separate provider for each value, so the two lists have their own data, loading state
 * and error. The one for the shop is not asked for until a manager switches to it, because the
 * screen starts with `own`.
 */
const devicesProvider = family((whose: Whose) =>
  live('devices', (ref) => {
    const api = ref.watch(devicesApiProvider);
    return whose === 'own' ? api.ownDevices() : api.shopDevices();
  }),
);

/** Lists the devices where members are signed in, and ends their access, for example after a phone was lost. */
export function MyDevicesScreen() {
  const t = useText();
  const [whose, setWhose] = useState<Whose>('own');
  // Controls two things: whether the choice of all devices appears, and whether rows offer to
  // revoke offline access. Without it a member still sees their own devices and can log them out.
  const canManage = mayAny(useWatch(currentPermissionsProvider), ['users.manage']);
  return (
    <Page title={t(texts.sessionsAndDevices)} maxWidth={formWidths[2]}>
      <Stack>
        {canManage && (
          <SegmentedChoice
            label={t(texts.sessionsAndDevices)}
            value={whose}
            onChange={setWhose}
            options={[
              { value: 'own', label: t(texts.myDevices) },
              { value: 'shop', label: t(texts.allDevices) },
            ]}
            testId="users.devices.tabs"
          />
        )}
        <DeviceList whose={whose} canManage={canManage} />
      </Stack>
    </Page>
  );
}

function DeviceList({ whose, canManage }: { whose: Whose; canManage: boolean }) {
  const t = useText();
  const errorText = useErrorText();
  const container = useContainer();
  // Follows `whose`: a switch makes the component watch the other provider.
  const devices = useWatch(devicesProvider(whose));
  const factsOf = useDeviceFacts();
  // Refreshes just the list on show. It serves both the retry button and a finished revocation; a
  // cancelled dialog gives false and causes no request.
  const reload = () => container.refresh(devicesProvider(whose));

  // The error comes first, so a failed load shows the retry view even if `data` were set.
  if (devices.status === 'error') {
    return <LoadErrorView title={t(texts.loadFailed)} detail={errorText(devices.error)} onRetry={reload} />;
  }
  // Has to come before the check on length, as `data` is missing until the first answer. An empty
  // array is truthy, so it passes this line and reaches the message for no devices.
  if (!devices.data) return <Skeleton variant="list" count={6} padding={0} testId="users.devices.loading" />;
  if (devices.data.length === 0) return <StateView icon={mdiDevices} title={t(texts.noDevice)} />;
  return (
    <Section>
      {devices.data.map((device) => (
        <DeviceRow
          key={device.id}
          device={device}
          facts={factsOf(device)}
          canManage={canManage}
          onRevoke={async (scope) => (await revokeDevice(container, device, scope)) && reload()}
          testId={`users.devices.row.${device.id}`}
        />
      ))}
    </Section>
  );
}
