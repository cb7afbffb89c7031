import { bytesOf } from './answer-parts.ts';
import { notFromServer } from './api-error.ts';

type Bytes = Uint8Array<ArrayBuffer>;

/** The bytes of a file that the server was asked for. */
export async function fileIn(answer: Response): Promise<Bytes> {
  const bytes = await bytesOf(answer);
  if (!isFile(bytes)) throw notFromServer();
  return bytes;
}

/** Turns an answer into a file. It gets the name that the server gives it, or else the usual one. */
export async function fileOfAnswer(answer: Response, usual: { name: string; type: string }): Promise<File> {
  const given = /filename="?([^";]+)"?/.exec(answer.headers.get('content-disposition') ?? '')?.[1];
  return new File([await fileIn(answer)], plainName(given ?? '') || usual.name, { type: usual.type });
}

/** The name without folders, and without invisible characters that make one name look like another. */
export function plainName(name: string): string {
  const [last = ''] = name.split(/[/\\]/).slice(-1);
  return last.replace(/[\p{Cc}\p{Cf}]/gu, '').replace(/^[\s.]+|\s+$/g, '');
}

/** How the files of shops begin, and what stands at their end. */
const marks = [
  ['\xff\xd8\xff', '\xff\xd9'],
  ['\x89PNG', 'IEND'],
  ['%PDF', '%%EOF'],
  ['PK\x03\x04', 'PK\x05\x06'],
] as const;

/** Whether these can be a picture, document or table of the shop: neither a web page or an error in its place, nor cut off. */
export function isFile(bytes: Uint8Array): boolean {
  const start = String.fromCharCode(...bytes.subarray(0, 64));
  const end = marks.find(([begin]) => start.startsWith(begin))?.[1];
  // A file that is all start has nothing to be cut off.
  if (end) return bytes.length === start.length || hasMark(bytes, end);
  return !/^(\xef\xbb\xbf)?\s*([<{[]|$)/.test(start);
}

/** Searches from the end, where it usually stands. */
function hasMark(bytes: Uint8Array, mark: string): boolean {
  const codes = Array.from(mark, (letter) => letter.charCodeAt(0));
  for (let at = bytes.length - codes.length; at >= 0; at--) {
    if (codes.every((code, index) => bytes[at + index] === code)) return true;
  }
  return false;
}
