import { Refusal } from '../http/refusal.ts';

/** How far a device has synced: the version of the shop, in a form that only this server reads. */
export function cursorAt(version: number): string {
  return Buffer.from(`v1:${version}`).toString('base64url');
}

export function versionOf(cursor: string | undefined): number {
  if (cursor === undefined) return 0;
  const version = /^v1:(\d+)$/.exec(Buffer.from(cursor, 'base64url').toString())?.[1];
  if (version === undefined) throw new Refusal(422, 'cursor_invalid');
  return Number(version);
}
