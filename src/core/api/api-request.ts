/** For what runs by itself: enough for a slow connection, and for sending a page of changes. */
export const unhurried = { timeout: 45_000 } as const;

type Query = Readonly<Record<string, string | number | readonly string[] | undefined>>;

export interface ApiRequest<Answer = unknown> {
  readonly method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Begins with `/api/v1`; the `url` tag encodes what is put into it. */
  readonly path: string;
  readonly query?: Query;
  /** An object to send as JSON, or a form with files. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
  /**
   * Reads the server's answer. Throws an `InvalidAnswerError` for what the server never answers to this call: somebody else
   * has answered in its place, and the request is still open. `isNamed` is false where the server would have named the request
   * in its answer, and nobody did.
   */
  readonly read?: (answer: unknown, isNamed: boolean) => Answer;
  /** With the same id, the server does a thing only once, however often it is sent, even after a restart. */
  readonly id?: string | undefined;
  /**
   * For requests that can only succeed once, such as using up a code. If no answer came, the same call again gets the answer
   * of the first request.
   */
  readonly untilAnswered?: boolean;
  /** For requests that need no session. */
  readonly skipAuth?: boolean;
  readonly signal?: AbortSignal;
  /** How long the server may take to start its answer. Without it, somebody waits: all tries together get 10 seconds. */
  readonly timeout?: number;
  /** Gives up after the first failure, for callers that can do without the server and should not keep anybody waiting. */
  readonly once?: boolean;
}
