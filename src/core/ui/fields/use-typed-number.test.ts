/*
 * Checks that `readChanged` gives back the original number only for the text that it is shown as.
 */
import { expect, it } from 'vitest';
import { type AmountRules, editableAmount, parseAmount } from '#core/money/parse-amount.ts';
import { readChanged } from './use-typed-number.ts';

it('keeps the centimes of an amount in dinars until it is really changed', () => {
  const rules: AmountRules = { language: 'en', currency: 'DZD' };
  const notation = {
    read: (text: string) => parseAmount(text, rules),
    write: (centimes: number) => editableAmount(centimes, rules),
  };
  expect(notation.write(150_050)).toBe('1,501');
  // 150,050 centimes are shown rounded, as 1,501. Typing 1,501 therefore returns them unchanged,
  // while 1,502 is read as 150,200.
  const typed = ['1,50', '1,501', '1,502'].map((text) => readChanged(text, 150_050, notation));
  expect(typed).toEqual(['invalid', 150_050, 150_200]);
});
