import { bodyLimit } from 'hono/body-limit';
import { Refusal } from './refusal.ts';

/** Far more than an app sends at once, which is a file of 20 MB or some hundred changes. */
const MOST_BYTES = 32 * 1_048_576;

/** Refuses requests that would fill the memory, or keep the server from everybody while they are read. */
export const notTooLarge = bodyLimit({
  maxSize: MOST_BYTES,
  onError() {
    throw new Refusal(413, 'upload_too_large');
  },
});
