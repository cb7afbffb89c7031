import type { JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { family } from '#core/providers/index.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import type { Colleague } from './mentions.ts';

/** A note that somebody is writing. */
export interface NoteDraft {
  readonly id: string;
  readonly text: string;
  /** The colleagues that were picked from the list of names. */
  readonly picked: readonly Colleague[];
}

export const emptyNote = (): NoteDraft => ({ id: newId(), text: '', picked: [] });

/** How an unfinished note is kept. */
export const noteDraft = { encode: (note: NoteDraft) => note, decode, isSaved };

/** An unfinished note waits at its repair for its author. */
export const noteDraftStoreProvider = family((caseId: string) =>
  memberDraftStore('cases.note_draft', noteDraft, caseId),
);

function decode(stored: JsonObject): NoteDraft {
  return {
    id: required(stored, 'id', 'text'),
    text: required(stored, 'text', 'text'),
    picked: required(stored, 'picked', 'list').map((colleague) => ({
      id: required(asObject(colleague), 'id', 'text'),
      name: required(asObject(colleague), 'name', 'text'),
    })),
  };
}

async function isSaved(read: Reader, { id }: NoteDraft): Promise<boolean> {
  return (await countRows(read, sql`${caseNotes} WHERE id = ${id}`)) > 0;
}
