/*
 * Checks that a phone number and optional words become the right link for each app.
 */
import { expect, it } from 'vitest';
import { type ContactApp, contactLink } from './contact.ts';

// Undefined and empty words both leave out the query, and a call drops its words. A lone surrogate
// is removed first, since encodeURIComponent would throw on it.
it.each<[ContactApp, string, string | undefined, string]>([
  ['whatsapp', '+213 555-12.34 56', undefined, 'https://wa.me/213555123456'],
  ['sms', '+213555123456', '', 'sms:+213555123456'],
  ['call', '+213 555 12 34 56', 'unheard', 'tel:+213555123456'],
  [
    'whatsapp',
    '+213555123456',
    'a&b=c\nجاهز',
    'https://wa.me/213555123456?text=a%26b%3Dc%0A%D8%AC%D8%A7%D9%87%D8%B2',
  ],
  ['sms', '+213555123456', 'Prêt #1 \ud83d', 'sms:+213555123456?body=Pr%C3%AAt%20%231%20'],
])('leads to %s at %s with the words %j', (app, phone, words, link) => {
  expect(contactLink(app, phone, words)).toBe(link);
});
