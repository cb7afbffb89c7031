import { isJsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';

/** A small question that nobody but the server answers like this, to find out whether it can be reached. */
export const whoAmI = { path: '/api/v1/me', once: true, read: readMember } as const;

function readMember(value: unknown): void {
  const answer = asObject(value);
  required(isJsonObject(answer.data) ? answer.data : answer, 'user', 'object');
}
