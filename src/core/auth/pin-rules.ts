/** What is wrong with a new PIN: its form, or that it is among the first that anybody would try. */
export function pinProblem(pin: string): 'form' | 'simple' | undefined {
  if (!/^\d{4,6}$/.test(pin)) return 'form';
  const steps = new Set([...pin].slice(1).map((digit, index) => Number(digit) - Number(pin[index])));
  return steps.size === 1 && [0, 1, -1].some((step) => steps.has(step)) ? 'simple' : undefined;
}

/** What follows a wrong PIN: the attempts left, a pause in seconds, or the end of the PIN. */
export type WrongPin = { readonly attemptsLeft: number } | { readonly lockedFor: number } | 'off';

const locks: Readonly<Record<number, number>> = { 5: 30, 8: 300 };

/** After `off`, the PIN works again once the member has signed in with the password. */
export function afterWrongPins(failures: number): WrongPin {
  const lockedFor = locks[failures];
  if (lockedFor) return { lockedFor };
  const next = [5, 8, 10].find((threshold) => threshold > failures);
  return next ? { attemptsLeft: next - failures } : 'off';
}
