// For the data and screens of other features, and for the server. No screen loads with it.

// The server runs these too.

export { attachmentLimits, ticketIsClosed } from '../texts.ts';
export { isAttachable, MOST_BYTES, MOST_FILES } from './attachment-rules.ts';
