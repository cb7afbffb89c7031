import { appConfigProvider } from '#core/config/app-config.ts';
import { service } from '#core/providers/index.ts';

/** Whom the support can have opened a device's data by. Its private half is with them alone. */
export interface SupportExportKeyConfig {
  readonly keyId: string;
  /** X25519, 32 bytes. */
  readonly publicKey: Uint8Array<ArrayBuffer>;
}

/** Nothing where the app was built without one: then nobody could open such a file. */
export const supportExportKeyConfigProvider = service('supportExportKeyConfig', (ref) =>
  readSupportKey(ref.read(appConfigProvider).supportKey),
);

/** `2026-01:9Kz…=`, the name of the key and the key in URL-safe Base64. Nothing for any other text. */
export function readSupportKey(text: string): SupportExportKeyConfig | undefined {
  const [, keyId, key = ''] = /^\s*([^:]*[^:\s])\s*:\s*([\w-]{43}=?)\s*$/.exec(text) ?? [];
  if (keyId === undefined) return undefined;
  const letters = atob(key.replaceAll('-', '+').replaceAll('_', '/'));
  return { keyId: keyId.trim(), publicKey: Uint8Array.from(letters, (letter) => letter.charCodeAt(0)) };
}
