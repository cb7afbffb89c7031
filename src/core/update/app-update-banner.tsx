/*
 * Shows a banner while the update state is 'recommended' and the user has not closed it, and
 * renders nothing otherwise. The update state, the address and the dismissed flag are all watched,
 * so a change to one renders the banner again. Closing it sets only the flag and leaves the update
 * state as it is.
 */
import { mdiUpdate } from '@mdi/js';
import { openUrlProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { state } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { appUpdateProvider } from './app-update.ts';
import { updateAddressProvider } from './update-address.ts';

const newVersion = text('Nouvelle version disponible', 'New version available', 'يتوفر إصدار جديد');
const update = text('Mettre à jour', 'Update', 'تحديث التطبيق');

/** Stays dismissed until the app is started again. */
const appUpdateBannerDismissedProvider = state('appUpdateBannerDismissed', () => false);

/** Offers the new version that the server recommends. */
export function AppUpdateBanner() {
  const t = useText();
  const container = useContainer();
  const address = useWatch(updateAddressProvider);
  const dismissed = useWatch(appUpdateBannerDismissedProvider);
  // `useWatch` stands left of `||` so that it runs on every render; behind `dismissed` it would be
  // skipped, which breaks the order of hooks.
  if (useWatch(appUpdateProvider).kind !== 'recommended' || dismissed) return null;
  // Without an address the banner still shows, but has no button.
  const action = address
    ? {
        label: t(update),
        onPress: () => container.read(openUrlProvider)(address),
        testId: 'app_update.banner.update',
      }
    : undefined;
  return (
    <Banner
      icon={mdiUpdate}
      message={t(newVersion)}
      action={action}
      onDismiss={() => container.set(appUpdateBannerDismissedProvider, true)}
      dismissTestId="app_update.banner.close"
      testId="app_update.banner"
    />
  );
}
