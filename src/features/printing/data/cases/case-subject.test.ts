import { expect, it } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import { deposit, repair } from '#documents/testing/some-repair.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { caseSubject } from './case-subject.ts';

it.each([
  { takenBack: [], isDuplicate: true },
  // The receipt that was printed is for the payment with the wrong amount.
  { takenBack: [{ ...deposit, id: 'wrong', isReversed: true }], isDuplicate: false },
])('marks a receipt after $takenBack.length corrections', ({ takenBack, isDuplicate }) => {
  const container = new Container([override(printLoggerProvider, () => ({ countOf: () => 1 }) as never)]);
  const prints = { count: () => 0, add: async () => {} };
  const data = { ...repair, prints, payments: [...takenBack, deposit] };
  const subject = caseSubject(container, data, 'payment_receipt');
  expect(subject.isDuplicate).toBe(isDuplicate);
});
