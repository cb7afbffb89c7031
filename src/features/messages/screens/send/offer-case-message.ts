import { type MessageEvent, messageEvents } from '#core/codes/contacts.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { messageModes } from '../../data/message-settings.ts';
import { wasTold } from '../../data/was-told.ts';
import { notify, offerToNotify } from '../../texts.ts';
import { openCaseMessage } from './open-case-message.tsx';

/** Long enough for somebody who is looking at the customer, not at the screen. */
const OFFER_MS = 8000;

/**
 * After something that the customer would like to know: writes to them at once, or asks first, as the shop wants it. What
 * they were told since the repair came this far is not offered again.
 */
export async function offerCaseMessage(
  container: Container,
  caseId: string,
  event: MessageEvent,
): Promise<void> {
  const mode = container.read(messageModes[event]);
  if (mode === 'off' || (await wasTold(container.read(appDatabaseProvider), caseId, event))) return;
  if (mode === 'automatic') return void openCaseMessage(container, caseId, event);
  const t = container.read(screenTextProvider);
  showSnack(container, t(offerToNotify, { event: t(messageEvents.labels[event]) }), {
    action: {
      label: t(notify),
      onPress: () => openCaseMessage(container, caseId, event),
      testId: 'case-message-offer',
    },
    duration: OFFER_MS,
  });
}
