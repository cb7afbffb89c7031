import { expect, it } from 'vitest';
import { cleanedText } from './cleaned-text.ts';

it.each([
  ['\u202aZoubida\u202c', 'Zoubida'],
  ['\u2068\u2069\u200b', ''],
  ['a\r\nb\tc\u0007', 'a\nb\tc'],
  // Invisible characters that join letters, or keep them apart, must stay.
  ['👩\u200d🔧 می\u200cرود', '👩\u200d🔧 می\u200cرود'],
])('keeps of %j what can be seen', (text, cleaned) => {
  expect(cleanedText(text)).toBe(cleaned);
});
