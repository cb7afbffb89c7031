import { plainName } from '#core/api/answer-file.ts';
import { mimeOf } from '#core/export/mime-of.ts';

/** A file that the server has made. Several tables are packed as a ZIP of CSV files. */
export function exportedFile(bytes: Uint8Array<ArrayBuffer>, usualName: string): File {
  const isPacked = bytes[0] === 0x50 && bytes[1] === 0x4b;
  const name = plainName(isPacked ? usualName : usualName.replace(/\.zip$/, '.csv'));
  return new File([bytes], name, { type: mimeOf(name) });
}
