// The screens and components that other features show, and the paths to them.

export { messagesToSendPath } from './paths.ts';
export { endMessageOffer, offerCaseMessage } from './screens/send/offer-case-message.ts';
export { openCaseMessage } from './screens/send/open-case-message.tsx';
export { messagesToSend, notifyCustomer } from './texts.ts';
