import { copyTextProvider } from '#core/device/capabilities.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { contact } from '#core/phone/contact.ts';
import type { Container } from '#core/providers/index.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import type { Transport } from '../data/record-message.ts';
import { copied, notRecorded } from '../texts.ts';

interface Outgoing {
  readonly transport: Transport;
  readonly to: string;
  readonly body: string;
}

/**
 * Opens the program that sends a message, and then records it with `note`. Returns undefined if no program took the
 * message, or if recording it failed, which is shown in the snack bar.
 */
export async function letMessageOut<T>(
  container: Container,
  message: Outgoing,
  note: (sent: { offline: boolean }) => Promise<T>,
): Promise<T | undefined> {
  if (!(await handOver(container, message))) return undefined;
  try {
    const offline = container.read(syncStatusProvider).state === 'offline';
    return await note({ offline });
  } catch (error) {
    showFailure(container, error, notRecorded);
    return undefined;
  }
}

async function handOver(container: Container, { transport, to, body }: Outgoing): Promise<boolean> {
  if (transport !== 'copy') {
    return contact(container, transport === 'device_sms_intent' ? 'sms' : 'whatsapp', to, body);
  }
  await container.read(copyTextProvider)(body);
  showSnack(container, container.read(screenTextProvider)(copied));
  return true;
}
