import { soon } from '#core/api/answer-parts.ts';
import { url } from '#core/api/url.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { family, liveBy, type Ref, type Stream } from '#core/providers/index.ts';
import { viewerProvider, visibleTo } from '#core/shop/viewer.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { clockProvider } from '#core/time/clock.ts';
import type { MessageChannel } from '../message-settings.ts';
import { waitingRemindersWith } from '../waiting-reminders.ts';
import { messageShopProvider } from './message-shop.ts';
import { type PreparedMessage, prepareMessage } from './prepare-message.ts';

/** How long to wait for the server. At the counter, a message without a link is better than a long wait. */
const PATIENCE_MS = 8000;

/**
 * The message that the shop would send to the customer of a repair now. It follows the repair: a colleague may change the price
 * while somebody reads it.
 *
 *     const message = useWatch(caseMessageProvider({ caseId, event: 'ready_for_pickup' }));
 */
export const caseMessageProvider = family(({ caseId, event }: { caseId: string; event: MessageEvent }) =>
  liveBy('caseMessage', messageShopProvider, undefined, (ref, shop) => {
    const now = ref.read(clockProvider);
    const viewer = ref.watch(viewerProvider);
    const written = ref.watch(appDatabaseProvider).watch(async (read) => {
      const reminders =
        viewer && event === 'uncollected_reminder'
          ? await waitingRemindersWith(read, caseId, visibleTo(viewer))
          : [];
      const alsoAbout = reminders.flatMap((waiting) => waiting.caseId ?? []);
      return prepareMessage(read, shop, { caseId, alsoAbout, event, now: now() });
    });
    return withLinks(ref, written);
  }),
);

type Access = Pick<Ref, 'read'>;
type Message = PreparedMessage | undefined;

/**
 * Has the server complete each message. The live query does not ask it itself: it runs after each change of any repair, and
 * hidden pages wait for it.
 */
function withLinks(ref: Access, written: Stream<Message>): Stream<Message> {
  return (emit, fail, isHidden) => {
    let latest = 0;
    const complete = (message: Message) => {
      const turn = ++latest;
      void linked(ref, message).then((done) => turn === latest && emit(done), fail);
    };
    return written(complete, fail, isHidden);
  };
}

/** Has the server write the texts with links to documents. They go without if it cannot be reached. */
async function linked(ref: Access, message: Message): Promise<Message> {
  if (!message) return undefined;
  const textFor = async (channel: MessageChannel) => {
    const text = message.texts[channel];
    const body = text.lacksLink && (await writtenByServer(ref, message, channel));
    return body ? { ...text, body, lacksLink: false } : text;
  };
  const [whatsapp, sms] = await Promise.all([textFor('whatsapp'), textFor('sms')]);
  return { ...message, texts: { whatsapp, sms } };
}

/** The server first gets the changes that wait on this device, such as a price typed a moment ago. */
async function writtenByServer(
  ref: Access,
  { caseId, alsoAbout, event, language }: PreparedMessage,
  channel: MessageChannel,
): Promise<string | undefined> {
  if (!ref.read(isOnlineProvider)) return undefined;
  const question = {
    path: url`/api/v1/cases/${caseId}/messages/prepare`,
    body: { event, channel, locale: language, also_about: alsoAbout },
    read: (answer: unknown) => required(asObject(answer), 'body', 'text').trim() || undefined,
  };
  return soon(ref.read(serverActionProvider).ask(question), PATIENCE_MS).catch(() => undefined);
}
