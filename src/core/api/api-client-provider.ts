import { sessionTokens } from '#core/auth/token-source.ts';
import { appConfigProvider, versionText } from '#core/config/app-config.ts';
import { platformProvider } from '#core/device/capabilities.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import { languageProvider } from '#core/l10n/screen-language.ts';
import { service, state } from '#core/providers/index.ts';
import { type ApiClient, createApiClient } from './api-client.ts';
import { hearAnswer } from './hear-answer.ts';

/** The address of the shop's server. */
export const apiBaseUrlProvider = state('apiBaseUrl', (ref) => ref.read(appConfigProvider).apiBaseUrl);

/** The version of the installed app, with its build number. */
export const appVersionProvider = service('appVersion', (ref) => versionText(ref.read(appConfigProvider)));

/**
 * Calls to the shop's server, as the signed-in member.
 *
 *     const answer = await container.read(apiClientProvider).call({ path: '/api/v1/me' });
 */
export const apiClientProvider = service('apiClient', (ref): ApiClient => {
  const client: ApiClient = createApiClient({
    baseUrl: ref.watch(apiBaseUrlProvider),
    tokens: sessionTokens(ref, () => client),
    language: () => ref.read(languageProvider),
    deviceId: ref.read(deviceIdProvider),
    app: async () => ({ version: ref.read(appVersionProvider), platform: ref.read(platformProvider) }),
    finished: (call) => hearAnswer(ref, call),
  });
  return client;
});
