// For the data and screens of other features, and for the server. No screen loads with it.

// Also used by the server.

export { attachmentLimits, ticketIsClosed } from '../texts.ts';
export { isAttachable, MOST_BYTES, MOST_FILES } from './attachment-rules.ts';
