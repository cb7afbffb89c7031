import type { ReactNode } from 'react';

/** What a fact or a cell shows: a dash stands for what is not known. */
export function orDash(value: ReactNode): ReactNode {
  return value === undefined || value === null || value === false || value === '' ? '—' : value;
}
