/*
 * Renders up to three banners, each with its own condition, so several can show at once. The sync
 * status supplies the offline state and the number of issues, the session tells whether being
 * offline is expected, and another provider tells whether data is still arriving. Only the offline
 * banner can be dismissed, and that choice is kept in a provider so that an effect can clear it
 * later.
 */
import { mdiCloudDownloadOutline, mdiCloudOffOutline, mdiSyncAlert } from '@mdi/js';
import { useEffect } from 'react';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { unsyncedItems } from '#core/l10n/counts/changes.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { state } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { dataArriving, notHereYet } from '#core/ui/feedback/unless-arriving.tsx';
import { syncIssuesPath } from '../../paths.ts';
import { dismiss, view, workOffline } from './texts.ts';

/** Applies until the connection is back. */
const offlineBannerDismissedProvider = state('offlineBannerDismissed', () => false);

/** Messages above every page: the app is offline, its data is still loading, or something could not be synced. */
export function SyncBanners() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // From here on, state means the sync state and hides the imported function of the same name.
  const { state, issueCount } = useWatch(syncStatusProvider);
  const isDismissed = useWatch(offlineBannerDismissedProvider);
  const isAlone = isOffline(useWatch(currentSessionProvider));
  const isArriving = useWatch(isArrivingProvider);
  // A session that is itself offline has no connection to lose, so the offline banner is kept for
  // sessions that normally have one.
  const isCutOff = state === 'offline' && !isAlone;
  // Forgets the dismissal as soon as the device is no longer cut off. Without this, a banner
  // dismissed during one interruption would stay hidden during the next one too.
  useEffect(() => {
    if (!isCutOff) container.set(offlineBannerDismissedProvider, false);
  }, [isCutOff, container]);
  // The arriving banner changes its wording when offline, as the data cannot come in at that
  // moment. It does so even if the offline banner was dismissed.
  return (
    <>
      {isCutOff && !isDismissed && (
        <Banner
          tone="neutral"
          icon={mdiCloudOffOutline}
          message={t(workOffline)}
          action={{ label: t(dismiss), onPress: () => container.set(offlineBannerDismissedProvider, true) }}
        />
      )}
      {isArriving && (
        <Banner
          tone="neutral"
          icon={mdiCloudDownloadOutline}
          message={t(state === 'offline' ? notHereYet : dataArriving)}
        />
      )}
      {issueCount > 0 && (
        <Banner
          tone="warning"
          icon={mdiSyncAlert}
          message={t(unsyncedItems, { count: issueCount })}
          action={{ label: t(view), onPress: () => void navigator.push(syncIssuesPath) }}
        />
      )}
    </>
  );
}
