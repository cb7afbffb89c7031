import type { ApiClient } from '#core/api/api-client.ts';
import { ApiError } from '#core/api/api-error.ts';

type Api = Pick<ApiClient, 'call'>;

/** The server carries out the first call, but its answer never arrives. */
export function losingOneAnswer(api: Api): Api {
  let isLost = false;
  return {
    async call(request) {
      const answer = await api.call(request);
      if (isLost) return answer;
      isLost = true;
      throw new ApiError('timeout', 'timeout');
    },
  };
}
