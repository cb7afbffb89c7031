import { url } from '#core/api/url.ts';
import { objectOf } from '#core/data/json-values.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { Ref } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { isOnlineProvider, syncStatusProvider } from '#core/sync/sync-status.ts';
import type { Unanswered } from '#core/sync/unanswered-calls.ts';
import { MINUTE } from '#core/time/durations.ts';

const bookedAfterAll = text(
  "Le paiement {number} a bien été enregistré : seule la réponse du serveur s'était perdue. Réessayez uniquement s'il en faut un autre.",
  "Payment {number} was recorded after all: only the server's answer was lost. Try again only if another one is needed.",
  'تم تسجيل الدفعة {number} بالفعل، ولم يُفقد إلا رد الخادم. أعد المحاولة فقط إذا لزمت دفعة أخرى.',
);

/** An earlier attempt succeeded, although its answer never arrived. The same money must not move twice. */
export class BookedAfterAll extends ExplainedError {
  override name = 'BookedAfterAll';

  constructor(number: string) {
    super(`BookedAfterAll: ${number}`, bookedAfterAll, { number });
  }
}

/**
 * The server may have moved money although its answer was lost. A second try of the same form moves it once. Whoever enters the
 * money again in a new form first learns here what became of the lost request.
 */
export async function findBooked(lost: readonly Unanswered[], read: Reader) {
  const booked = await read.first(
    sql`SELECT id, number FROM ${payments} WHERE id IN ${lost.map(({ id }) => id)}`,
    pick(payments, 'id', 'number'),
  );
  return booked && { id: booked.id, told: new BookedAfterAll(booked.number) };
}

/** By then, the server has carried out a call or never will. */
const LONGEST_TRY = MINUTE;

/** The amount of a customer's payment whose answer was lost, while nobody can be asked whether it is booked. */
export async function amountInDoubt(ref: Pick<Ref, 'read'>, customerId: string): Promise<number | undefined> {
  const server = ref.read(serverActionProvider);
  const lost = await server.unanswered(url`/api/v1/customers/${customerId}/payments`);
  if (lost.length === 0) return undefined;
  if (ref.read(isOnlineProvider) && (await server.catchUp().catch(() => false))) return undefined;
  const { lastSyncedAt = 0 } = ref.read(syncStatusProvider);
  const booked = await ref
    .read(appDatabaseProvider)
    .all(sql`SELECT id FROM ${payments} WHERE id IN ${lost.map(({ id }) => id)}`, pick(payments, 'id'));
  // What was booked has come with the next sync.
  const open = lost.find(
    ({ id, sentAt }) => sentAt + LONGEST_TRY > lastSyncedAt && !booked.some((payment) => payment.id === id),
  );
  return open && Number(objectOf(open.body).amount);
}
