import type { Permission } from '#core/auth/permissions.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Operation, SyncedRow } from '#core/db/table.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type Member, may } from '../accounts/member.ts';
import { asMember, staffWhere } from '../accounts/staff.ts';
import { Refusal } from '../http/refusal.ts';
import { deviceMembers } from '../store/server-tables.ts';
import type { PushOperation } from './operation.ts';

/** One of them is enough. */
type AnyOf = readonly Permission[];

const always = (needed: AnyOf) => ({ create: needed, update: needed, delete: needed });
const sale: AnyOf = ['sales.create', 'sales.void'];
const takesMoney: AnyOf = ['payments.create', 'cases.create', ...sale];

/**
 * Whom the app offers something that writes these rows. An action writes several tables: an intake with a deposit makes
 * a payment too, so each table names the rights of all actions that reach it. Tables that are missing are open to all.
 */
const writers: Readonly<Record<string, Partial<Record<Operation, AnyOf>>>> = {
  device_categories: always(['settings.manage']),
  common_problems: always(['settings.manage']),
  labor_price_list: always(['settings.manage']),
  message_templates: always(['settings.manage']),
  part_categories: always(['parts.manage']),
  suppliers: always(['parts.manage']),
  parts: always(['parts.manage']),
  customers: { ...always(['customers.manage']), create: ['customers.manage', 'cases.create'] },
  customer_phones: { ...always(['customers.manage']), create: ['customers.manage', 'cases.create'] },
  cases: { create: ['cases.create'], update: ['cases.edit'], delete: ['cases.delete'] },
  case_cycles: { create: ['cases.create', 'cases.reopen'] },
  case_items: {
    create: ['cases.create', 'cases.edit', 'cases.reopen'],
    update: ['cases.edit', 'cases.change_status'],
    delete: ['cases.edit'],
  },
  item_secrets: always(['cases.create', 'cases.edit']),
  case_contacts: { create: ['cases.edit', 'cases.change_status'] },
  quote_versions: always(['cases.edit', 'cases.change_status']),
  case_parts: always(['cases.edit']),
  case_notes: { update: ['cases.edit'], delete: ['cases.delete'] },
  stock_movements: { create: ['stock.adjust', 'parts.manage', 'cases.edit', ...sale] },
  cash_sessions: always(['cash.manage']),
  sales: { create: ['sales.create'], update: ['sales.void'] },
  sale_lines: { create: ['sales.create'] },
  payments: { create: takesMoney, delete: ['payments.delete'] },
  payment_allocations: { create: takesMoney },
  expenses: { ...always(['expenses.manage']), create: ['expenses.manage', 'used_devices.manage'] },
  inventory_counts: always(['stock.adjust']),
  inventory_count_lines: always(['stock.adjust']),
};

/**
 * Refuses what neither its author may do nor who sends it: members take turns on a device, and one of them sends what
 * another did there without the server.
 */
export async function refuseForbidden(
  read: Reader,
  sender: Member,
  operation: PushOperation,
  before: SyncedRow | undefined,
): Promise<void> {
  const needed = neededFor(operation);
  const isNoteDeletion = operation.entity === caseNotes.name && operation.op === 'delete';
  const isAllowed = (member: Member) =>
    // Everybody may take back what they wrote to the team.
    (isNoteDeletion && before?.createdBy === member.userId) ||
    needed.every((anyOf) => anyOf.some((permission) => may(member, permission)));
  if (isAllowed(sender)) return;
  const author = await authorOf(read, sender, operation);
  if (!author || !isAllowed(author)) throw new Refusal(403, 'permission_denied');
}

function neededFor(operation: PushOperation): readonly AnyOf[] {
  const { entity, op } = operation;
  if (entity === cases.name && op === 'transition') return neededToMove(operation);
  const needed = writers[entity]?.[op as Operation];
  return needed ? [needed] : [];
}

function neededToMove({ changes, meta }: PushOperation): readonly AnyOf[] {
  if (changes.status === 'pending') return [['cases.reopen']];
  if (changes.status !== 'cancelled') return [['cases.change_status']];
  return objectOf(meta?.cancel).payment_handling === 'refund'
    ? [['cases.cancel'], ['payments.refund']]
    : [['cases.cancel']];
}

/** Who did it, if they ever signed in on that device: nobody can borrow the rights of somebody who was never there. */
async function authorOf(
  read: Reader,
  { tenantId, deviceId }: Member,
  { user_id: userId }: PushOperation,
): Promise<Member | undefined> {
  const [author] = await staffWhere(
    read,
    sql`user.id = ${userId} AND user.tenant_id = ${tenantId}
        AND user.id IN (SELECT user_id FROM ${deviceMembers} WHERE device_id = ${deviceId})`,
  );
  return author && asMember(author, deviceId);
}
