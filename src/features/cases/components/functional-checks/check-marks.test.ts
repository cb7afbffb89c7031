import { expect, it } from 'vitest';
import { textIn } from '#core/l10n/text.ts';
import { functionalChecksSummaryText, regressedChecks } from './check-marks.ts';

it('tells how the checks went, in their usual order', () => {
  const checks = { battery: 'not_tested', display: 'fail', touch: 'ok' } as const;
  expect(functionalChecksSummaryText(textIn('en'), checks)).toBe('✓ Touch, ✗ Display, – Battery');
});

it('names what worked when the device came in, and does no longer', () => {
  const before = { wifi: 'ok', touch: 'ok', display: 'fail', battery: 'ok' } as const;
  const now = { wifi: 'fail', touch: 'fail', display: 'fail', battery: 'not_tested' } as const;
  expect(regressedChecks(before, now)).toEqual(['touch', 'wifi']);
  expect(regressedChecks(undefined, now)).toEqual([]);
});
