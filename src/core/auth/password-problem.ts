const rows = [
  '0123456789',
  'abcdefghijklmnopqrstuvwxyz',
  'qwertyuiop',
  'azertyuiop',
  'asdfghjkl',
  'qsdfghjklm',
  'zxcvbnm',
  'wxcvbn',
];

export type PasswordProblem = 'short' | 'repetitive' | 'sequence';

/** Why a new password is too easy to guess; undefined if it is good enough. */
export function passwordProblem(password: string): PasswordProblem | undefined {
  const typed = password.toLowerCase();
  const reversed = [...typed].reverse().join('');
  if (password.length < 8) return 'short';
  if (new Set(typed).size < 4) return 'repetitive';
  return rows.some((row) => row.includes(typed) || row.includes(reversed)) ? 'sequence' : undefined;
}
