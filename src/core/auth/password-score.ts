import { passwordProblem } from './password-problem.ts';

const kinds = [/[a-z]/, /[A-Z]/, /\d/, /[^a-zA-Z\d]/];

/** How good a new password is, from 0 for none to 4. It is accepted from 2 on. */
export function passwordScore(password: string): number {
  if (!password) return 0;
  if (passwordProblem(password)) return 1;
  const isVaried = kinds.filter((kind) => kind.test(password)).length >= 3;
  return 2 + Number(isVaried) + Number(password.length >= 12);
}
