import type { AuthApi } from './auth-api.ts';
import type { LoginResponse } from './login-response.ts';
import type { AuthSession } from './session.ts';
import { SignInError } from './sign-in-error.ts';

/** Goes on with a sign-in of the present member for the shop that is open, whichever others they work in. */
export async function asSameMember(
  api: AuthApi,
  { user, tenant }: AuthSession,
  answer: LoginResponse,
): Promise<LoginResponse> {
  const next = answer.next === 'chooseShop' ? await api.selectShop(answer.choice.ticket, tenant.id) : answer;
  if (next.next === 'open' && next.session.user.id !== user.id) throw new SignInError('wrongPassword');
  return next;
}
