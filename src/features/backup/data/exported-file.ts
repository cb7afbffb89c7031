import { plainName } from '#core/api/answer-file.ts';
import { mimeOf } from '#core/export/mime-of.ts';

/** A file that the server has made. Several tables are packed as a ZIP of CSV files. */
export async function exportedFile(content: Blob, usualName: string): Promise<File> {
  const isPacked = (await content.slice(0, 2).text()) === 'PK';
  const name = plainName(isPacked ? usualName : usualName.replace(/\.zip$/, '.csv'));
  return new File([content], name, { type: mimeOf(name) });
}
