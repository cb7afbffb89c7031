import type { ReactNode } from 'react';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { ownerOnly } from '../texts.ts';

interface FromServerProps<T> {
  of: LiveProvider<T>;
  /** The message without a connection. */
  offline: Text;
  /** The message for any other error. */
  failed: Text;
  testIds: { loading?: string; failed: string; retry: string };
  children: (data: T) => ReactNode;
}

/**
 * Shows data that only the server has, with placeholders while it loads and an error if it fails. Data that was loaded
 * once stays visible.
 *
 *     <FromServer of={backupScheduleProvider} offline={needsServer} failed={notLoaded} testIds={…}>
 *       {(schedule) => <ScheduleForm schedule={schedule} />}
 *     </FromServer>
 */
export function FromServer<T>({ of: provider, offline, failed, testIds, children }: FromServerProps<T>) {
  const t = useText();
  const container = useContainer();
  const live = useWatch(provider);
  if (live.data !== undefined) return children(live.data);
  if (live.status !== 'error') {
    return <Skeleton variant="list" count={2} padding={0} testId={testIds.loading} />;
  }
  const isOffline = isOutOfReach(live.error);
  const isRefused = live.error instanceof ApiError && live.error.code === 'owner_only';
  const again = { label: t(retry), onPress: () => container.refresh(provider), testId: testIds.retry };
  return (
    <Banner
      tone={isOffline ? 'warning' : 'danger'}
      message={t(isOffline ? offline : isRefused ? ownerOnly : failed)}
      {...(!isRefused && { action: again })}
      testId={testIds.failed}
    />
  );
}
