import { bytesOf } from './answer-parts.ts';

/** An answer that is a file, under the name that the server gives it or else the usual one. */
export async function fileOfAnswer(answer: Response, usual: { name: string; type: string }): Promise<File> {
  const given = /filename="?([^";]+)"?/.exec(answer.headers.get('content-disposition') ?? '')?.[1];
  return new File([await bytesOf(answer)], plainName(given ?? '') || usual.name, { type: usual.type });
}

/** The name alone, without folders, and without signs that nobody sees but that make one name look like another. */
export function plainName(name: string): string {
  const [last = ''] = name.split(/[/\\]/).slice(-1);
  return last.replace(/[\p{Cc}\p{Cf}]/gu, '').replace(/^[\s.]+|\s+$/g, '');
}
