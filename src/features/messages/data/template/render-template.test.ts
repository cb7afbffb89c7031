/*
 * Checks how `renderTemplate` fills in names and drops optional parts, first with small examples
 * and then with the built-in templates.
 */
import { expect, it } from 'vitest';
import { messageEvents } from '#core/codes/contacts.ts';
import { languages } from '#core/l10n/text.ts';
import { defaultTemplate } from './default-templates.ts';
import { renderTemplate } from './render-template.ts';

/**
 * The customer's name contains template syntax, which has to come out as it stands instead of
 * being filled in again. The phone is a single space, which counts as missing for an optional
 * part.
 */
const values = { customer: 'Amel {ref} [[x]]', ref: 'ATL-1', shop_phone: ' ' };

it.each([
  ['one name in two languages, in any case', '{Client}={CUSTOMER}', `${values.customer}=${values.customer}`],
  ['what is no name as it stands', '{foo} { ref } {shop2}', '{foo} { ref } {shop2}'],
  ['nothing for what is missing, without a gap', 'a {device} b  c', 'a b c'],
  ['a part without its value not at all', 'Réf {ref}.[[ Tél : {shop_phone}]]', 'Réf ATL-1.'],
  ['a part with its value, over several lines', '[[Réf\n{ref}]] [[!]]', 'Réf\nATL-1 !'],
  ['a part with an unknown name not at all', 'a[[ {foo}]]', 'a'],
])('writes %s', (_, template, written) => {
  expect(renderTemplate(template, values)).toBe(written);
});

it('leaves no braces, brackets or gaps in any of its own templates, whatever is missing', () => {
  for (const event of messageEvents.all) {
    for (const language of languages) {
      for (const channel of ['whatsapp', 'sms'] as const) {
        // With only a name given, the bracketed parts drop out and the other placeholders become
        // empty, which would leave double spaces if they were not merged.
        const written = renderTemplate(defaultTemplate(event, language, channel), { customer: 'Amel' });
        expect(written).not.toMatch(/[{}[\]]| {2}/);
        if (channel === 'sms') expect(written).not.toContain('✅');
      }
    }
  }
});
