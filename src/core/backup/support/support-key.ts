import { appConfigProvider } from '#core/config/app-config.ts';
import { service } from '#core/providers/index.ts';

/** The key for files that only the support can open. They alone have its private half. */
export interface SupportExportKeyConfig {
  readonly keyId: string;
  /** X25519, 32 bytes. */
  readonly publicKey: Uint8Array<ArrayBuffer>;
}

/** Undefined if the app was built without a key: then nobody could open such a file. */
export const supportExportKeyConfigProvider = service('supportExportKeyConfig', (ref) =>
  readSupportKey(ref.read(appConfigProvider).supportKey),
);

/** Reads `2026-01:9Kz…=`: the name of the key, and the key in URL-safe Base64. Undefined for any other text. */
export function readSupportKey(text: string): SupportExportKeyConfig | undefined {
  const [, keyId, key = ''] = /^\s*([^:]*[^:\s])\s*:\s*([\w-]{43}=?)\s*$/.exec(text) ?? [];
  if (keyId === undefined) return undefined;
  const letters = atob(key.replaceAll('-', '+').replaceAll('_', '/'));
  return { keyId: keyId.trim(), publicKey: Uint8Array.from(letters, (letter) => letter.charCodeAt(0)) };
}
