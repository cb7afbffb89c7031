import { service } from '#core/providers/index.ts';
import { version } from '../../../package.json';

declare global {
  /**
   * What can be set when the app is built, as in `VITE_FLAVOR=staging npm start`. The defaults suit the machine on which it is
   * built.
   */
  interface ImportMetaEnv {
    /** The environment, with `Direct` at its end for an app that does not come from the app store: `prodDirect`. */
    readonly VITE_FLAVOR?: string;
    readonly VITE_BUILD_NUMBER?: string;
    /** The address of the shop's server. */
    readonly VITE_API_URL?: string;
    /** The address (DSN) that errors are reported to. Without it nothing is reported. */
    readonly VITE_CRASH_REPORTS?: string;
    /**
     * The name of the support's key and its public half (X25519, 32 bytes in URL-safe Base64), as in `2026-01:…`. With it, a
     * device that is about to be erased offers a file that only the support can open.
     */
    readonly VITE_SUPPORT_KEY?: string;
    /** Where people get the app when it does not come from the app store. */
    readonly VITE_DOWNLOAD_PAGE?: string;
    /** Where people read the terms of use and the privacy policy that they accept when they sign up. */
    readonly VITE_TERMS_PAGE?: string;
  }
}

export interface AppConfig {
  readonly flavor: AppFlavor;
  readonly version: string;
  readonly buildNumber: string;
  readonly apiBaseUrl: string;
  readonly crashReports: string;
  readonly supportKey: string;
  readonly downloadPage: string | undefined;
  readonly termsPage: string | undefined;
}

export const appConfigProvider = service('appConfig', () => appConfig());

export function appConfig(): AppConfig {
  // Not destructured: the build only replaces the whole expression.
  const env = import.meta.env;
  return {
    flavor: parseFlavor(env.VITE_FLAVOR ?? 'devDirect'),
    version,
    buildNumber: env.VITE_BUILD_NUMBER ?? '',
    apiBaseUrl: env.VITE_API_URL ?? 'http://127.0.0.1:4400',
    crashReports: env.VITE_CRASH_REPORTS ?? '',
    supportKey: env.VITE_SUPPORT_KEY ?? '',
    downloadPage: env.VITE_DOWNLOAD_PAGE,
    termsPage: env.VITE_TERMS_PAGE,
  };
}

/** `0.1.0`, or `0.1.0+41` with the number of the build. */
export function versionText({ version, buildNumber }: AppConfig): string {
  return buildNumber ? `${version}+${buildNumber}` : version;
}

const environments = ['dev', 'staging', 'prod'] as const;

export interface AppFlavor {
  readonly environment: (typeof environments)[number];
  /** From the app store, or as a download. */
  readonly distribution: 'play' | 'direct';
}

export function parseFlavor(text: string): AppFlavor {
  const flavor = text.trim() || 'prod';
  const name = flavor.replace(/Direct$/, '');
  const environment = environments.find((one) => one === name);
  if (!environment) throw new RangeError(`Unknown flavor: ${text}`);
  return { environment, distribution: name === flavor ? 'play' : 'direct' };
}
