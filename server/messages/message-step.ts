/*
 * Throws a Conflict when a change would cancel a message that is past the queue.
 */
import type { Row } from '#core/db/table.ts';
import type { messages } from '#core/db/tables/messages.ts';
import type { Step } from '../sync/apply-operation.ts';
import { Conflict } from '../sync/conflict.ts';

/** A message that was sent cannot be cancelled any more. */
export const messageStep: Step = async (_shop, { changes }, _member, before) => {
  const message = before as Row<typeof messages> | undefined;
  // Cancelling twice passes, while a stored message with a null status is refused.
  if (changes.status === 'cancelled' && message && !['queued', 'cancelled'].includes(message.status ?? ''))
    throw new Conflict('message_not_cancellable');
};
