import { newId } from '#core/data/new-id.ts';
import { MINUTE } from '#core/time/durations.ts';
import { isRefusal } from './api-error.ts';
import type { ApiRequest } from './api-request.ts';

type Call = <Answer>(request: ApiRequest<Answer>) => Promise<Answer>;

/** After that, the same words ask for something new: this month's accounts have grown since. */
const LONGEST = 10 * MINUTE;

/** Sends a repeated call under its first id if that got no answer, so that the server does it only once. */
export function untilAnswered(call: Call): Call {
  let unanswered: readonly { path: string; question: string; id: string; at: number }[] = [];

  return async (request) => {
    const { method, path, body } = request;
    const question = JSON.stringify([method, body]);
    const at = performance.now();
    unanswered = unanswered.filter((one) => one.at > at - LONGEST);
    const known = unanswered.find((one) => one.path === path && one.question === question);
    const asked = known ?? { path, question, id: newId(), at };
    if (!known) unanswered = [...unanswered, asked];
    try {
      const answer = await call({ ...request, id: asked.id });
      // An answer came, so the next call to this path is a new one.
      unanswered = unanswered.filter((one) => one.path !== path);
      return answer;
    } catch (error) {
      if (isRefusal(error)) unanswered = unanswered.filter((one) => one !== asked);
      throw error;
    }
  };
}
