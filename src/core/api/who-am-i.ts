import { required } from '#core/data/json-fields.ts';
import { recordIn } from './own-answer.ts';

/** A small question that nobody but the server answers like this, to find out whether it can be reached. */
export const whoAmI = {
  path: '/api/v1/me',
  once: true,
  read: (answer: unknown) => required(recordIn(answer), 'user', 'object'),
} as const;
