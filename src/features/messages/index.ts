// What other features may use of this one.

export { messageModes } from './data/message-settings.ts';
export { smsGatewayProvider } from './data/sms-gateway.ts';
export { waitingMessageCountProvider } from './data/waiting-messages.ts';
export { readyMessageProvider, type SentMessage } from './data/was-told.ts';
export { messagesToSendPath } from './paths.ts';
export { offerCaseMessage } from './screens/send/offer-case-message.ts';
export { openCaseMessage } from './screens/send/open-case-message.tsx';
export { messagesToSend, notifyCustomer } from './texts.ts';
