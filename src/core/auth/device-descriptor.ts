/*
 * Gathers what a sign-in tells about this device from the providers for its platform, hardware,
 * identity and app version. The service yields a function, so nothing is read until that is
 * called.
 */
import { appVersionProvider } from '#core/api/api-client-provider.ts';
import { deviceInfoProvider, platformProvider } from '#core/device/capabilities.ts';
import { deviceIdProvider, deviceKeyProvider } from '#core/device/device-id.ts';
import { service } from '#core/providers/index.ts';

/** How this device introduces itself at each sign-in. Unknown values are left out. */
export interface DeviceDescriptor {
  readonly id: string;
  readonly key: string;
  readonly platform: string;
  readonly name: string;
  readonly app_version?: string | undefined;
  readonly model?: string | undefined;
  readonly os_version?: string | undefined;
}

const platformNames = { android: 'Android', windows: 'Windows', web: 'Web' };

export const deviceDescriptorProvider = service(
  'deviceDescriptor',
  (ref) => async (): Promise<DeviceDescriptor> => {
    const platform = ref.read(platformProvider);
    const { name, model, osVersion } = ref.read(deviceInfoProvider);
    // A name made of spaces trims to an empty text, and `||` then falls back to the platform's
    // name, where `??` would keep the empty one. A version such as 1.4.0+27 is cut to 1.4.0.
    return {
      id: await ref.read(deviceIdProvider)(),
      key: await ref.read(deviceKeyProvider)(),
      platform,
      name: name?.trim().slice(0, 100) || platformNames[platform],
      app_version: ref.read(appVersionProvider).split('+')[0],
      model: model?.slice(0, 100),
      os_version: osVersion?.slice(0, 60),
    };
  },
);
