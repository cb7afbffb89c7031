import { transfersProvider } from '#core/files/transfers.ts';
import { text } from '#core/l10n/text.ts';
import type { Ref } from '#core/providers/index.ts';
import { ServerNeeded, unanswered } from '../api/server-needed.ts';
import { serverActionProvider } from './server-action.ts';
import { isOnlineProvider } from './sync-status.ts';

const needsInternet = text(
  'Cette action nécessite internet.',
  'This action needs internet.',
  'يتطلب هذا الإجراء اتصالًا بالإنترنت.',
);

/** Sends all waiting changes before this device forgets them. Fails when the server cannot be reached, as they would be lost. */
export async function sendWhatWaits(ref: Pick<Ref, 'read'>): Promise<void> {
  await ref.read(serverActionProvider).catchUp().catch(unanswered(needsInternet));
  if (!ref.read(isOnlineProvider)) throw new ServerNeeded(needsInternet);
  await ref.read(transfersProvider)();
}
