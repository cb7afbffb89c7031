import { mdiDevices } from '@mdi/js';
import { useState } from 'react';
import { mayAny } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { family, live, useContainer, useWatch } from '#core/providers/index.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { Page } from '#core/ui/page/page.tsx';
import { type DeviceSession, devicesApiProvider, type RevokeScope } from '../../data/devices-api.ts';
import { DeviceRow } from './device-row.tsx';
import { RevokeDialog } from './revoke-dialog.tsx';
import * as texts from './texts.ts';

type Whose = 'own' | 'shop';

const devicesProvider = family((whose: Whose) =>
  live('devices', (ref) => {
    const api = ref.watch(devicesApiProvider);
    return whose === 'own' ? api.ownDevices() : api.shopDevices();
  }),
);

/** Where members are signed in, and how they take that back: from a lost phone, or from who has left the shop. */
export function MyDevicesScreen() {
  const t = useText();
  const [whose, setWhose] = useState<Whose>('own');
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
  const container = useContainer();
  const devices = useWatch(devicesProvider(whose));
  const reload = () => container.refresh(devicesProvider(whose));

  async function revoke(device: DeviceSession, scope: RevokeScope): Promise<void> {
    const dialog = <RevokeDialog device={device} scope={scope} />;
    if (!(await showModal<boolean>(container, dialog, { size: 's' }))) return;
    showSnack(container, t(texts.revocations[scope].done));
    reload();
  }

  if (devices.status === 'error') return <LoadErrorView title={t(texts.loadFailed)} onRetry={reload} />;
  if (!devices.data) return <Skeleton variant="list" count={6} padding={0} testId="users.devices.loading" />;
  if (devices.data.length === 0) return <StateView icon={mdiDevices} title={t(texts.noDevice)} />;
  return (
    <Section>
      {devices.data.map((device) => (
        <DeviceRow
          key={device.id}
          device={device}
          canManage={canManage}
          onRevoke={(scope) => revoke(device, scope)}
        />
      ))}
    </Section>
  );
}
