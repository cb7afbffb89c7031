/*
 * Draws one device of a list as a row with badges, lines of detail and up to two buttons, and
 * builds those lines from the device's data. The list calls `useDeviceFacts` once, applies the
 * returned function to each device and passes the result to `DeviceRow` as `facts`. The row
 * decides which buttons to show but does not end any access itself: it passes the chosen scope to
 * `onRevoke`, and the caller does the rest.
 */
import { mdiCellphone, mdiMonitor, mdiWeb } from '@mdi/js';
import { pendingOperationCount } from '#core/l10n/counts/changes.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import type { DeviceSession, RevokeScope } from '../data/devices-api.ts';
import * as texts from './device-texts.ts';

/**
 * Keyed by the platform text as the server sent it. Any other value, even an empty one, gets the
 * web icon through the `??` in `DeviceRow`.
 */
const icons: Readonly<Record<string, string>> = { android: mdiCellphone, windows: mdiMonitor };

interface DeviceRowProps {
  device: DeviceSession;
  /** Details about the device, one in each line. */
  facts: readonly (string | false | undefined)[];
  /** The word for a device that was shut out. */
  revoked?: Text;
  /** Whether the viewer may shut devices out. */
  canManage: boolean;
  /**
   * The result is ignored, so the caller may pass an async function.
   */
  onRevoke: (scope: RevokeScope) => unknown;
  testId: string;
}

/** A signed-in device, with buttons to sign it out or shut it out. */
export function DeviceRow({ device, facts, revoked = texts.revoked, ...row }: DeviceRowProps) {
  // `testId` marks the row itself; the buttons build their own test ids from the device's id.
  const { canManage, onRevoke, testId } = row;
  const t = useText();
  // Compares with undefined, so a time of 0 would still count as revoked. A revoked device gets
  // the badge and neither button.
  const isRevoked = device.revokedAt !== undefined;
  // Does not depend on `canManage`: a member without that right can still log out a device listed
  // here. The current device and web sessions get no such button, though a manager still sees the
  // one to revoke offline access for them.
  const canLogOut = !isRevoked && !device.isCurrent && device.platform !== 'web';
  return (
    <SectionRow
      start={<Icon path={icons[device.platform] ?? mdiWeb} />}
      label={
        <Row>
          <UserText>{device.name}</UserText>
          {device.isCurrent && <StatusBadge tone="inspected" size="s" label={t(texts.thisDevice)} />}
          {device.isSharedCounter && <StatusBadge tone="pending" size="s" label={t(texts.sharedCounter)} />}
          {isRevoked && <StatusBadge tone="cancelled" size="s" label={t(revoked)} />}
        </Row>
      }
      detail={facts.filter(Boolean).join('\n')}
      end={
        <>
          {canLogOut && (
            <IntentButton
              label={t(texts.revocations.logout.label)}
              intent="neutral"
              variant="outline"
              size="m"
              onPress={() => onRevoke('logout')}
              testId={`users.devices.logout.${device.id}`}
            />
          )}
          {!isRevoked && canManage && (
            <IntentButton
              label={t(texts.revocations.offline_access.label)}
              intent="danger"
              variant="outline"
              size="m"
              onPress={() => onRevoke('offline_access')}
              testId={`users.devices.revoke.${device.id}`}
            />
          )}
        </>
      }
      testId={testId}
    />
  );
}

/** Returns the details of a device: who uses it, and when it last contacted the server. */
export function useDeviceFacts(): (device: DeviceSession) => (string | false | undefined)[] {
  // The hooks run here, once, and the returned function is a plain one, so a list can call it for
  // each device inside a loop.
  const t = useText();
  const format = useFormats();
  const time = (instant: number) => isolate(format.dateTime(instant));
  // Entries that are false, undefined or empty are dropped by the row's `filter(Boolean)`, so a
  // missing value leaves no blank line. A device with no user, no sync and 0 pending changes shows
  // just the joined facts, if there are any, and the line on when it was seen. That line is there
  // in either case, because a missing `lastSeenAt` has a wording of its own.
  return ({ platform, model, deviceCode, userName, lastSeenAt, lastSyncAt, pendingChanges }) => [
    joinFacts([platform, model, deviceCode]),
    userName && t(texts.userLine, { user: isolate(userName) }),
    lastSeenAt === undefined ? t(texts.neverSeen) : t(texts.seen, { time: time(lastSeenAt) }),
    lastSyncAt !== undefined && t(texts.lastSync, { time: time(lastSyncAt) }),
    pendingChanges > 0 && t(pendingOperationCount, { count: pendingChanges }),
  ];
}
