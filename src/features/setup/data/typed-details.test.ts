/*
 * Tests the way from stored answers to form fields and back, for both the shop's details and its
 * documents. The checks start from one valid set of details and change a few fields, so a reported
 * field can be traced to that change. The tests of conditions pass the output of `documentData`
 * back to `typedDocuments`, because the two must agree on what null and a missing language mean.
 */
import { expect, it } from 'vitest';
import { checkDocuments, type DocumentDetails, documentData, typedDocuments } from './document-details.ts';
import { checkShop, type ShopDetails, shopData, typedShop } from './shop-details.ts';

/**
 * Built with `typedShop`, so the phone is in the form that the user would see and the fields not
 * named here get their empty values.
 */
const shop: ShopDetails = {
  ...typedShop({ 'shop.name': 'Phone Kouba', 'shop.phones': ['+213555123456'] }),
  email: 'a@b.dz',
};
const documents = typedDocuments({}, 'fr');

/** The fields with errors. */
function wrong(problems: object): string[] {
  // Lists of rows are searched one level down: if only the second phone has a problem, the result
  // is ['phones.1']. Fields whose problem is undefined are left out.
  return Object.entries(problems).flatMap(([name, problem]) => {
    if (!Array.isArray(problem)) return problem ? [name] : [];
    return problem.flatMap((line, index) => (wrong(line).length > 0 ? [`${name}.${index}`] : []));
  });
}

// The 'wrong address' of the last case is an email address, 'a@b'. The case with ' A ' shows that
// the spaces around a name do not count towards its length.
it.each<[string, Partial<ShopDetails>, string[]]>([
  ['as it is', {}, []],
  ['without a name', { name: ' ' }, ['name']],
  ['with names that are too short or long', { name: ' A ', city: 'x'.repeat(81) }, ['name', 'city']],
  ['without a phone', { phones: [{ number: '' }, { number: '0555 12 34 56' }] }, ['phones.0']],
  ['with an empty second phone', { phones: [...shop.phones, { number: ' ' }] }, []],
  ['with a wrong second phone', { phones: [...shop.phones, { number: '12' }] }, ['phones.1']],
  ['with a wrong address', { email: 'a@b' }, ['email']],
])('checks a shop %s', (_, change, expected) => {
  expect(wrong(checkShop({ ...shop, ...change }))).toEqual(expected);
});

// The 31 digits are one more than `numberProblem` allows. The first case has small letters in
// `rc`, which must pass.
it.each<[Partial<DocumentDetails>, string[]]>([
  [{ nif: '001616012345678', rc: '16/00-0123456 a 26' }, []],
  [{ nif: '0016 16', nis: '1'.repeat(31), ai: 'x', rc: '16' }, ['nif', 'nis', 'ai', 'rc']],
])('checks registrations: %#', (change, expected) => {
  // Both sides are sorted, so the order in which `checkDocuments` lists its fields does not
  // matter.
  expect(wrong(checkDocuments({ ...documents, ...change })).sort()).toEqual([...expected].sort());
});

it('shows each phone that is stored, whatever it is stored as', () => {
  // The blank entry and the null disappear, while the bare number becomes text. It stays
  // '21630001' because it is shown even if it does not have the form of the first one.
  const { phones } = typedShop({ 'shop.phones': ['+213555123456', ' ', 21630001, null] });
  expect(phones).toEqual([{ number: '0555 12 34 56' }, { number: '21630001' }]);
});

it('sends numbers in one form, and no empty ones', () => {
  const typed = { ...shop, phones: [{ number: '0555 12 34 56' }, { number: '' }] };
  expect(shopData(typed)).toMatchObject({ 'shop.phones': ['+213555123456'], 'shop.address': null });
});

it('begins with the usual conditions, and leaves out those that somebody cleared', () => {
  expect(documents.conditions).toContain('90 jours');
  // The blank text is saved as null under 'fr'. French then reads as empty because its key exists,
  // and Arabic because that null differs from the usual text and so counts as the shop's own wish.
  const cleared = documentData({ ...documents, conditions: ' ' }, {}, 'fr');
  expect(typedDocuments(cleared, 'fr').conditions).toBe('');
  expect(typedDocuments(cleared, 'ar').conditions).toBe('');
});

it('keeps what the shop said in other languages, and a currency that cannot change', () => {
  const stored = {
    currency_locked: true,
    'documents.locale': 'bilingual_fr_ar',
    'documents.receipt.conditions_text': { fr: 'Trente jours', en: 'Thirty days' },
  };
  // The stored locale makes `bilingual` true at first. Setting it to false has to turn the locale
  // into 'ar', the language the form was used in, and the new Arabic text has to join the other
  // two without replacing them.
  const typed = { ...typedDocuments(stored, 'ar'), conditions: 'ثلاثون يومًا', bilingual: false };
  const data = documentData(typed, stored, 'ar');
  expect(data).toMatchObject({
    'documents.locale': 'ar',
    'documents.receipt.conditions_text': { fr: 'Trente jours', en: 'Thirty days', ar: 'ثلاثون يومًا' },
  });
  // `toMatchObject` ignores additional fields, so the missing currency needs a check of its own.
  expect(data).not.toHaveProperty('currency');
});
