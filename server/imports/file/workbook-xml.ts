import { readZip, type ZippedFile } from '#core/zip/read-zip.ts';
import { UnusableFile } from './table.ts';

// A workbook is an archive of XML files. Its reader leaves out some of what they say.

const MOST_XML = 10_000_000;

export type Files = ReadonlyMap<string, ZippedFile>;

export function filesIn(bytes: Uint8Array): Promise<Files> {
  return readZip({
    size: bytes.length,
    read: async (from, to) => Uint8Array.from(bytes.subarray(from, to)),
  });
}

/** The attributes of each sheet. */
export async function sheetsIn(files: Files): Promise<string[]> {
  return tags(await textOf(files, 'xl/workbook.xml'), 'sheet');
}

/** Whether spreadsheet programs do not show the sheet with these attributes, such as a list of the choices for other cells. */
export function isHidden(sheet: string): boolean {
  return /hidden/i.test(attribute(sheet, 'state'));
}

export async function textOf(files: Files, path: string): Promise<string> {
  const file = files.get(path);
  if (file && file.size > MOST_XML) throw new UnusableFile('too_large');
  let text = '';
  if (file) for await (const piece of textsOf(file)) text += piece;
  return text;
}

export async function* textsOf(file: ZippedFile): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  for await (const piece of file.content()) yield decoder.decode(piece, { stream: true });
}

/** The attributes of each element of this name. */
export function tags(xml: string, name: string): string[] {
  const tag = new RegExp(`<(?:\\w+:)?${name}\\b((?:[^<>"]|"[^<"]*")*)>`, 'g');
  return Array.from(xml.matchAll(tag), ([, inside]) => inside!);
}

export function attribute(attributes: string, name: string): string {
  const [, value = ''] = new RegExp(`(?:^|\\s)${name}="([^"]*)"`).exec(attributes) ?? [];
  return value.replace(/&(quot|lt|gt|amp);/g, (_, sign) => signs[sign as keyof typeof signs]);
}

const signs = { quot: '"', lt: '<', gt: '>', amp: '&' };
