import { type MessageEvent, messageEvents } from '#core/codes/contacts.ts';
import { service } from '#core/providers/index.ts';
import { type Setting, setting } from '#core/shop/tenant-settings.ts';

/** In what a message to a customer can go out. */
export type MessageChannel = 'whatsapp' | 'sms';

export const messageChannels: readonly MessageChannel[] = ['whatsapp', 'sms'];

/** Whether a message is offered by itself after what it tells of, only when somebody asks, or not at all. */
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

/** The kinds of message that the shop sends. */
export const offeredEventsProvider = service('offeredMessageEvents', (ref) =>
  messageEvents.all.filter((event) => ref.watch(messageModes[event]) !== 'off'),
);
