/*
 * Gives a member who may manage used devices the number of a seller's identity document. The
 * server is asked first, and only when it cannot be reached does a transaction read the row kept
 * on this device. That transaction also queues the audit event that the server would otherwise
 * have written, so both paths leave a trace.
 */
import { ServerNeeded } from '#core/api/server-needed.ts';
import { url } from '#core/api/url.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { optional } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import { readRow } from '#core/db/read-rows.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { askOfSeller } from './ask-of-seller.ts';

const connectionRequired = text(
  'Connexion requise · Chaque affichage du numéro est enregistré par le serveur : réessayez une fois connecté.',
  'Connection required · Every reveal of the number is logged by the server: try again once online.',
  'الاتصال مطلوب · يُسجّل الخادم كل عرض للرقم: أعد المحاولة بعد الاتصال.',
);

/**
 * The number of a seller's identity document. Undefined if the shop has erased it. Each look is recorded: by the
 * server or, without a connection, on this device until it is sent.
 */
export async function revealIdNumber(
  container: Container,
  usedDeviceId: string,
): Promise<string | undefined> {
  if (!container.read(currentPermissionsProvider).has('used_devices.manage')) {
    throw new ExplainedError('revealIdNumber', 'errors.forbidden');
  }
  const path = url`/api/v1/used-devices/${usedDeviceId}/seller-id`;
  try {
    const seller = await askOfSeller(container, { path, offline: connectionRequired });
    return optional(seller, 'seller_id_number', 'text');
  } catch (error) {
    // Only a missing connection leads to the local copy. Any other failure, such as a refusal by
    // the server, goes to the caller.
    if (!(error instanceof ServerNeeded)) throw error;
    const known = await container.read(syncWriterProvider).transaction(readIdNumber, usedDeviceId);
    // No row here means that nothing can be said about the number, so the connection error stands.
    // A row without a number is a real answer and returns undefined.
    if (!known) throw error;
    return known.number;
  }
}

/** Reads the number from this device, and records that somebody looked. */
export async function readIdNumber(
  tx: SyncTransaction,
  usedDeviceId: string,
): Promise<{ readonly number: string | undefined } | undefined> {
  const device = await readRow(tx, usedDevices, tx.actor.tenantId, usedDeviceId);
  if (!device) return undefined;
  // A purged device gives undefined even if its row still holds a number. An empty number counts
  // as none too.
  const number = device.sellerDataPurgedAt === null ? device.sellerIdNumber || undefined : undefined;
  // Without a number nothing was seen, so nothing is recorded.
  if (number) {
    // Written in the transaction that read the number: if this fails, the caller gets an error and
    // no number.
    await tx.recordPushOnly('audit_events', newId(tx.now), {
      action: 'used_device.seller_id_viewed',
      subject_type: 'used_device',
      subject_id: usedDeviceId,
      occurred_at: new Date(tx.now).toISOString(),
    });
  }
  return { number };
}
