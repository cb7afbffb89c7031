import { type MessageEvent, messageEvents } from '#core/codes/contacts.ts';
import { service } from '#core/providers/index.ts';
import { type Setting, setting } from '#core/shop/tenant-settings.ts';

/** How a message can be sent to a customer. */
export type MessageChannel = 'whatsapp' | 'sms';

export const messageChannels: readonly MessageChannel[] = ['whatsapp', 'sms'];

/** Whether a message is offered automatically, only on request, or never. */
export type MessageMode = 'automatic' | 'manual' | 'off';

const modes: readonly MessageMode[] = ['automatic', 'manual', 'off'];

const modeSetting = (event: MessageEvent): Setting<MessageMode> =>
  setting(`messages.${event}.mode`, (stored) => {
    if (event === 'custom') return 'manual';
    const usual = event === 'uncollected_reminder' ? 'automatic' : 'manual';
    return modes.find((mode) => mode === stored) ?? usual;
  });

/** `useWatch(messageModes.case_received)` */
export const messageModes = Object.fromEntries(
  messageEvents.all.map((event) => [event, modeSetting(event)]),
) as Readonly<Record<MessageEvent, Setting<MessageMode>>>;

export const defaultChannelSetting = setting(
  'messages.default_channel',
  (stored): MessageChannel => (stored === 'sms' ? 'sms' : 'whatsapp'),
);

/** The kinds of messages that the shop has not turned off. */
export const offeredEventsProvider = service('offeredMessageEvents', (ref) =>
  messageEvents.all.filter((event) => ref.watch(messageModes[event]) !== 'off'),
);
