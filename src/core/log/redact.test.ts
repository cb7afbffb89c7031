/*
 * Pins down what redaction removes from texts, log contexts and addresses, and equally what it
 * must keep for a log to stay useful, such as record ids.
 */
import { expect, it } from 'vitest';
import { redactContext, redactHttpPath, redactText } from './redact.ts';

const id = '01890a5d-ac96-774b-bcce-b302099a8057';

// Runs of 7 and 16 digits stay, as does the id with its digits and hyphens.
it.each([
  ['Call +213 550 12 34 56 or amel@shop.example.dz', 'Call [phone] or [email]'],
  ['اتصل ٠٥٥٠١٢٣٤٥٦', 'اتصل [phone]'],
  [`case ${id} of 0550.12.34.56`, `case ${id} of [phone]`],
  ['1234567 and 1234567890123456', '1234567 and 1234567890123456'],
  ['authorization: Bearer abc.def-1', 'authorization: Bearer [token]'],
])('%s', (text, expected) => {
  expect(redactText(text)).toBe(expected);
});

// There is no limit here but the test runner's timeout, which a pattern that rescans the text from
// every letter could exceed.
it('redacts a long text in no time', () => {
  const text = 'a'.repeat(200_000);
  expect(redactText(text)).toBe(text);
});

// `Phone` goes by its name, though its value is just 1; the list's address goes by its content.
it('redacts by name and by content, however deep', () => {
  const context = {
    Phone: 1,
    list: ['a@b.dz', 7],
    inner: { pin: '2580', when: true, id },
    none: null,
    error: new TypeError('a@b.dz'),
  };
  expect(redactContext(context)).toEqual({
    Phone: '[redacted]',
    list: ['[email]', 7],
    inner: { pin: '[redacted]', when: true, id },
    none: null,
    error: 'TypeError: [email]',
  });
});

// Of the two long segments, the one with 30 characters goes and the one with 24 stays. An address
// that can't be parsed or decoded is replaced whole.
it.each([
  [`https://shop.example:8443/api/v1/cases/${id}?q=Amel#x`, `https://shop.example:8443/api/v1/cases/${id}`],
  ['https://amel:pw@shop.example/lookup/0550123456', 'https://shop.example/lookup/:redacted'],
  [`/track/${'k'.repeat(30)}/${'k'.repeat(24)}`, `/track/:redacted/${'k'.repeat(24)}`],
  ['/customers/%D8%A3%D9%85%D9%84', '/customers/أمل'],
  ['https://[', '[redacted]'],
  ['/a/%zz', '[redacted]'],
])('%s', (address, expected) => {
  expect(redactHttpPath(address)).toBe(expected);
});
