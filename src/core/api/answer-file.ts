import { bytesOf } from './answer-parts.ts';

/** Turns an answer into a file. It gets the name that the server gives it, or else the usual one. */
export async function fileOfAnswer(answer: Response, usual: { name: string; type: string }): Promise<File> {
  const given = /filename="?([^";]+)"?/.exec(answer.headers.get('content-disposition') ?? '')?.[1];
  return new File([await bytesOf(answer)], plainName(given ?? '') || usual.name, { type: usual.type });
}

/** The name without folders, and without invisible characters that make one name look like another. */
export function plainName(name: string): string {
  const [last = ''] = name.split(/[/\\]/).slice(-1);
  return last.replace(/[\p{Cc}\p{Cf}]/gu, '').replace(/^[\s.]+|\s+$/g, '');
}
