import { newId } from '#core/data/new-id.ts';
import type { ApiRequest } from './api-client.ts';
import { isRefusal } from './api-error.ts';

type Call = (request: ApiRequest) => Promise<unknown>;

/** What is asked again because no answer came goes out under the id that it had: the server does it once. */
export function untilAnswered(call: Call): Call {
  let unanswered: readonly { path: string; question: string; id: string }[] = [];

  return async (request) => {
    const { method, path, body } = request;
    const question = JSON.stringify([method, body]);
    const known = unanswered.find((one) => one.path === path && one.question === question);
    const asked = known ?? { path, question, id: newId() };
    if (!known) unanswered = [...unanswered, asked];
    try {
      const answer = await call({ ...request, id: asked.id });
      // Something was done there: whoever asks one of these again means it anew.
      unanswered = unanswered.filter((one) => one.path !== path);
      return answer;
    } catch (error) {
      if (isRefusal(error)) unanswered = unanswered.filter((one) => one !== asked);
      throw error;
    }
  };
}
