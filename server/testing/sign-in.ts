import { authApiProvider } from '#core/auth/auth-api.ts';
import type { AuthSession } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import type { Container } from '#core/providers/index.ts';
import { sampleStaff } from '../sample/sample-shops.ts';

/** Signs a member of the sample shop in with their password. For the owner, it opens the first of their shops. */
export async function signIn(device: Container, member: keyof typeof sampleStaff): Promise<AuthSession> {
  const api = device.read(authApiProvider);
  const { phone, password } = sampleStaff[member];
  let answer = await api.loginWithPassword(phone, password);
  if (answer.next === 'chooseShop') {
    answer = await api.selectShop(answer.choice.ticket, answer.choice.shops[0]!.id);
  }
  if (answer.next !== 'open') throw new Error(`${member} is asked for more`);
  await device.read(sessionActionsProvider).signIn(answer.session, { password });
  return answer.session;
}
