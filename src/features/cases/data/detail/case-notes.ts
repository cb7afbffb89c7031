import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { users } from '#core/db/tables/users.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

const fields = pick(
  caseNotes,
  ...(['id', 'body', 'createdAt', 'createdBy', 'isPinned', 'editedAt', 'syncVersion', 'localDirty'] as const),
);

/** A note that the staff write to each other about a repair. The customer never sees it. */
export interface CaseNote {
  readonly id: string;
  /** The text as it is stored, with the ids of mentioned colleagues. `splitMentions` makes it readable. */
  readonly body: string;
  readonly createdAt: number;
  readonly authorId: string | null;
  readonly authorName: string | null;
  readonly isPinned: boolean;
  readonly editedAt: number | null;
  /** The note, or its latest change, is not with the server yet. */
  readonly isUnsynced: boolean;
}

/** The notes of a repair: pinned ones first, then the newest. */
export const caseNotesProvider = queryOfCase('caseNotes', [], listCaseNotes);

async function listCaseNotes(read: Reader, { tenantId }: OfShop, caseId: string): Promise<CaseNote[]> {
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'n')}, u.name AS author_name
        FROM ${caseNotes} n LEFT JOIN ${users} u ON u.id = n.created_by
        WHERE n.case_id = ${caseId} AND ${liveRowsOf(tenantId, 'n')}
        ORDER BY n.is_pinned DESC, n.created_at DESC, n.id DESC`,
    { ...fields, authorName: nullable(string()) },
  );
  return rows.map(({ createdBy: authorId, syncVersion, localDirty, ...note }) => ({
    ...note,
    authorId,
    isUnsynced: syncVersion === 0 || localDirty,
  }));
}
