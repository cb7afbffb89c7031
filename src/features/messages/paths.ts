/**
 * The path of the list of messages that wait to be sent.
 */
export const messagesToSendPath = '/cases/to-send';
