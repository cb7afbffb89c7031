import { sessionTokens } from '#core/auth/token-source.ts';
import { platformProvider } from '#core/device/capabilities.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import { languageProvider } from '#core/l10n/language.ts';
import { service, state } from '#core/providers/index.ts';
import { type ApiClient, createApiClient } from './api-client.ts';

/** Where the shop's server is. */
export const apiBaseUrlProvider = state(
  'apiBaseUrl',
  () => import.meta.env.VITE_API_URL ?? 'http://127.0.0.1:4400',
);

/** The installed app's version, with its build number. */
export const appVersionProvider = service('appVersion', () => '0.1.0+1');

export const apiClientProvider = service('apiClient', (ref): ApiClient => {
  const client: ApiClient = createApiClient({
    baseUrl: ref.watch(apiBaseUrlProvider),
    tokens: sessionTokens(ref, () => client),
    language: () => ref.read(languageProvider),
    deviceId: ref.read(deviceIdProvider),
    app: async () => ({ version: ref.read(appVersionProvider), platform: ref.read(platformProvider) }),
  });
  return client;
});
