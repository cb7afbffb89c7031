import { ApiError } from '#core/api/api-error.ts';
import type { AuthApi } from './auth-api.ts';
import type { LoginResponse } from './login-response.ts';
import type { AuthSession } from './session.ts';
import { SignInError } from './sign-in-error.ts';

/** Signs the present member in at the server again. They only type their password. */
export async function signInAsSameMember(
  api: AuthApi,
  session: AuthSession,
  password: string,
  options?: Parameters<AuthApi['loginWithPassword']>[2],
): Promise<LoginResponse> {
  try {
    const answer = await api.loginWithPassword(session.user.phone ?? '', password, options);
    return await asSameMember(api, session, answer);
  } catch (error) {
    const isRefused =
      error instanceof ApiError && (error.code === 'invalid_credentials' || error.kind === 'validation');
    throw isRefused ? new SignInError('wrongPassword') : error;
  }
}

/** Continues a sign-in of the present member in the open shop, even if they work in several. */
export async function asSameMember(
  api: AuthApi,
  { user, tenant }: AuthSession,
  answer: LoginResponse,
): Promise<LoginResponse> {
  const next = answer.next === 'chooseShop' ? await api.selectShop(answer.choice.ticket, tenant.id) : answer;
  if (next.next === 'open' && next.session.user.id !== user.id) throw new SignInError('wrongPassword');
  return next;
}
