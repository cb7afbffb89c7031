import { type AppConfig, appConfigProvider } from '#core/config/app-config.ts';
import { platformProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { Device } from '#platform/device.ts';
import { appUpdateProvider } from './app-update.ts';

/** Where the new version can be downloaded; undefined if neither the server nor this build knows. */
export const updateAddressProvider = service('updateAddress', (ref) =>
  updateAddress(
    ref.watch(appUpdateProvider).downloadUrl,
    ref.watch(platformProvider),
    ref.read(appConfigProvider),
  ),
);

const appStorePage = 'https://play.google.com/store/apps/details?id=com.tolvanix.app';

export function updateAddress(
  sent: string | undefined,
  platform: Device['platform'],
  { flavor, downloadPage }: Pick<AppConfig, 'flavor' | 'downloadPage'>,
): string | undefined {
  const windows = platform === 'windows';
  const address = secureUrl(sent);
  if (!address) return windows || flavor.distribution === 'direct' ? downloadPage : appStorePage;
  const { href, origin, pathname, search } = address;
  const isPackage = windows && /\.appinstaller$/i.test(pathname);
  return isPackage ? `ms-appinstaller:?source=${origin}${pathname}${encodeURIComponent(search)}` : href;
}

/** Only https: the system opens the address, and other schemes can start programs that do more than download. */
function secureUrl(address = ''): URL | undefined {
  const url = URL.canParse(address.trim()) ? new URL(address.trim()) : undefined;
  return url?.protocol === 'https:' ? url : undefined;
}
