import type { Translate } from '#core/l10n/text.ts';
import { kilobytes, megabytes } from './texts.ts';

const MEGABYTE = 1024 * 1024;

/** The size of a file that the server made, in bytes: `3.4 Mo`. */
export function serverFileSize(t: Translate, bytes: number): string {
  if (bytes >= MEGABYTE) return t(megabytes, { size: (bytes / MEGABYTE).toFixed(1) });
  return t(kilobytes, { size: Math.min(Math.max(Math.round(bytes / 1024), 1), 1023) });
}
