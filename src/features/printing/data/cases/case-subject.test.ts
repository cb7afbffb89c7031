import { expect, it } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import { repair } from '#documents/cases/sample-case.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { subjectPrintsProvider } from '#printing/log/subject-prints.ts';
import { caseSubject } from './case-subject.ts';

it.each([
  { paymentsTakenBack: 0, isDuplicate: true },
  // What was printed is the receipt of the payment that was typed wrong.
  { paymentsTakenBack: 1, isDuplicate: false },
])('marks a receipt after $paymentsTakenBack corrections', ({ paymentsTakenBack, isDuplicate }) => {
  const container = new Container([
    override(printLoggerProvider, () => ({ countOf: () => 1 }) as never),
    override(subjectPrintsProvider, () => ({ count: () => 0, add: async () => {} })),
  ]);
  const subject = caseSubject(container, { ...repair, paymentsTakenBack }, 'payment_receipt');
  expect(subject.isDuplicate).toBe(isDuplicate);
});
