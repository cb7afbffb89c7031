import { type Translate, text } from '#core/l10n/text.ts';

const megabytes = text('{size} Mo', '{size} MB', '{size} م.ب');
const kilobytes = text('{size} Ko', '{size} KB', '{size} ك.ب');

const KILOBYTE = 1024;
const MEGABYTE = 1024 * KILOBYTE;

/** The size of a file on the server, in the user's language: `3.4 Mo`. */
export function serverFileSize(t: Translate, bytes: number): string {
  if (bytes >= MEGABYTE) return t(megabytes, { size: inMegabytes(bytes) });
  return t(kilobytes, { size: Math.min(Math.max(Math.round(bytes / KILOBYTE), 1), 1023) });
}

/** The size of a file on this device, in the same units as its file manager: `3.4 MB`. */
export function localFileSize(bytes: number): string {
  return bytes >= MEGABYTE ? `${inMegabytes(bytes)} MB` : `${Math.ceil(bytes / KILOBYTE)} KB`;
}

const inMegabytes = (bytes: number) => (bytes / MEGABYTE).toFixed(1);
