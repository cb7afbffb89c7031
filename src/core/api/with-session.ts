import { ApiError } from './api-error.ts';

/** The session at the moment of a request. Its failure must not affect a member who has signed in since. */
export interface TokenSession {
  readonly accessToken: string | undefined;
  /** Identifies the member, as several take turns on one device. */
  readonly member: string | undefined;
}

export interface TokenSource {
  /** Waits until the stored session has been read. */
  current(): Promise<TokenSession>;
  /** Gets a new token for the session. Calls at the same time share one request. Throws if no answer comes. */
  refresh(session: TokenSession): Promise<boolean>;
  /** Reports that the server no longer accepts the session, or has revoked this device. */
  refused(session: TokenSession, error: ApiError): void;
}

/**
 * Calls `send` with the session's token, and again with a new one if that has expired. A phone that was locked meanwhile can
 * find the new one expired, too, so there are two. The request is given up when another member has signed in since it was made.
 */
export async function withSession<Taken>(
  tokens: TokenSource,
  member: string | undefined,
  send: (accessToken: string | undefined) => Promise<Taken>,
  renewals = 2,
): Promise<Taken> {
  const session = await tokens.current();
  if (session.member !== member) throw new ApiError('cancelled', 'request_cancelled');
  try {
    return await send(session.accessToken);
  } catch (error) {
    if (!isUnauthenticated(error)) throw error;
    const isExpired = error.code === 'token_expired' || error.code === 'unauthenticated';
    if (renewals > 0 && isExpired && (await tokens.refresh(session)))
      return withSession(tokens, member, send, renewals - 1);
    tokens.refused(session, error);
    throw error;
  }
}

export function isUnauthenticated(error: unknown): error is ApiError {
  return error instanceof ApiError && error.kind === 'unauthenticated';
}
