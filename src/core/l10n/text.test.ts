/*
 * Runs one French text with the same values through both translators, so that the results can
 * differ only in the spaces beside the signs.
 */
import { expect, it } from 'vitest';
import { screenTextIn, text, textIn } from './text.ts';

it('keeps a sign with the word before it on French screens, and plain spaces in what is sent', () => {
  const question = text('Retirer « {name} » ? Motif : {reason}', '', '');
  const values = { name: 'Écran', reason: 'cassé' };
  expect(screenTextIn('fr')(question, values)).toBe('Retirer «\u00a0Écran\u00a0»\u00a0? Motif\u00a0: cassé');
  expect(textIn('fr')(question, values)).toBe('Retirer « Écran » ? Motif : cassé');
});
