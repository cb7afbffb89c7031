/*
 * Loads the devices of one member and shows them as rows from which access can be revoked. The
 * list comes from a provider keyed by member id; the component watches it and shows one of four
 * views: an error, a skeleton, an empty state or the rows. After a successful revocation the same
 * provider is refreshed, so the rows follow what the API then returns.
 */
import { mdiDevices } from '@mdi/js';
import { pendingOperationsOrNothing } from '#core/l10n/counts/changes.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { family, live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { type DeviceSession, devicesApiProvider } from '#features/account/data/index.ts';
import { DeviceRow, revokeDevice } from '#features/account/index.ts';
import { needsServer } from '../../texts.ts';
import * as texts from './texts.ts';

/**
 * Keyed by member id, so the watch and the refresh in MemberDevices reach the same entry.
 */
const memberDevicesProvider = family((memberId: string) =>
  live('memberDevices', (ref) => ref.watch(devicesApiProvider).devicesOf(memberId)),
);

/** The devices on which a member is signed in, to end their access when somebody leaves the shop. */
export function MemberDevices({ memberId }: { memberId: string }) {
  const t = useText();
  const container = useContainer();
  const factsOf = useFacts();
  const devices = useWatch(memberDevicesProvider(memberId));
  // Serves the retry button and the rows. A row calls it only if revokeDevice gives a truthy
  // result; otherwise the list stays as it is.
  const reload = () => container.refresh(memberDevicesProvider(memberId));
  // Tested before the data, so an error takes precedence over a list that may still be held.
  if (devices.status === 'error') {
    return (
      <OnlineErrorView
        error={devices.error}
        title={t(texts.devicesNotLoaded)}
        offline={t(needsServer)}
        onRetry={reload}
        name="staff"
      />
    );
  }
  // Has to come before the length test: without data there is no length to read. An empty array is
  // truthy, so it passes this line and reaches the empty state.
  if (!devices.data) return <Skeleton variant="list" count={6} padding={0} testId="staff-devices-loading" />;
  if (devices.data.length === 0) {
    return <StateView icon={mdiDevices} title={t(texts.noDevice)} testId="staff-devices-empty" />;
  }
  return (
    <Section testId="staff-devices">
      {devices.data.map((device) => (
        <DeviceRow
          key={device.id}
          device={device}
          facts={factsOf(device)}
          revoked={texts.accessRevoked}
          canManage
          onRevoke={async (scope) => (await revokeDevice(container, device, scope)) && reload()}
          testId={`staff-device-${device.id}`}
        />
      ))}
    </Section>
  );
}

/**
 * Returns a function that gives two lines for a device: what it is, then how far it has synced. A
 * device without a code or version hands joinFacts a falsy entry in that place. With code A7, no
 * version and no lastSyncAt, the first line is built from the platform and "Code A7", the second
 * from "Never synced" and the pending count.
 */
function useFacts(): (device: DeviceSession) => string[] {
  const t = useText();
  const format = useFormats();
  return ({ platform, deviceCode, appVersion, lastSyncAt, pendingChanges }) => [
    joinFacts([
      platform,
      deviceCode && t(texts.code, { code: isolate(deviceCode) }),
      appVersion && t(texts.version, { version: isolate(appVersion) }),
    ]),
    joinFacts([
      lastSyncAt === undefined
        ? t(texts.neverSynced)
        : t(texts.lastSync, { time: isolate(format.dateTime(lastSyncAt)) }),
      t(pendingOperationsOrNothing, { count: pendingChanges }),
    ]),
  ];
}
