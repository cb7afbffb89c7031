// For the data and screens of other features, and for the server. No screen loads with it.

export { answeredAt, lastTalk, previewLastContact } from './last-contacts.ts';
export { offeredTotal } from './prepare/offered-total.ts';
export { smsGatewayProvider } from './sms-gateway.ts';
export { waitingMessageCountProvider } from './waiting-messages.ts';
export { readyMessageProvider, type SentMessage } from './was-told.ts';

// Also used by the server.

export { readLastContacts } from './last-contacts.ts';
export { defaultChannelSetting, messageModes } from './message-settings.ts';
export type { MessageShop } from './prepare/message-values.ts';
export { type PreparedMessage, prepareMessage, renderWithDocument } from './prepare/prepare-message.ts';
export { findRecipients } from './prepare/recipients.ts';
export { wordingFor } from './prepare/wording.ts';
export { smsCount } from './sms-length.ts';
export { hasHeardSince, isStillNews, isWaitingReminder } from './waiting-reminders.ts';
