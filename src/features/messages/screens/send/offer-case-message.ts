import { type MessageEvent, messageEvents } from '#core/codes/contacts.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { showSnack, snackProvider } from '#core/ui/feedback/snack.ts';
import { messageModes } from '../../data/message-settings.ts';
import { wasTold } from '../../data/was-told.ts';
import { notify, offerToNotify } from '../../texts.ts';
import { openCaseMessage } from './open-case-message.tsx';

/** Long enough for members who are looking at the customer, not at the screen. */
const OFFER_MS = 8000;
const offerTestId = 'case-message-offer';

/**
 * Call this after an event that the customer should know about. Depending on the shop's settings, it opens the message
 * or offers it in the snack bar. It does nothing if the customer already knows.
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
      testId: offerTestId,
    },
    duration: OFFER_MS,
  });
}

/** Call this before a dialog in which the customer is called or served: the offer would only cover it. */
export function endMessageOffer(container: Container): void {
  container.set(snackProvider, (said) => (said?.action?.testId === offerTestId ? undefined : said));
}
