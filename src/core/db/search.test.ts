/*
 * Checks the search conditions of `contains` and `hasWords` by running them in a real SQL engine
 * instead of comparing the SQL text. The searched text stands where a column would, so no table
 * has to be filled. Each table of cases pairs a search with a text and the expected answer; the
 * negative cases matter as much, since they keep the patterns from becoming too loose.
 */
import { expect, it } from 'vitest';
import { integer } from './column.ts';
import { contains, hasWords } from './search.ts';
import { sql } from './sql.ts';
import { testDatabase } from './test-database.ts';

// "ali" misses "Fatima Lina" although a, l and i occur in that order: a word of three letters is
// not compared with its dividers taken out, and it may be split by a space only before a digit.
// "9c" misses "9 complet" because a letter follows the c, while "20w" finds "20 W" at the very end
// thanks to the space that `hasWord` appends.
it.each([
  ['écran', 'Écran iPhone 13', true],
  ['ECRAN', 'Écran iPhone 13', true],
  [' iphone ', 'Écran iPhone 13', true],
  ['شاشه ايفون', 'شاشة آيفون', true],
  ['٤٢', 'MNT-000042', true],
  ['13', 'آيفون ١٣', true],
  ['benali amel', 'Amel Ben Ali', true],
  ['mhamed', "M'hamed", true],
  ['M’HAMED', "M'hamed", true],
  ['عبدالقادر', 'عبد القادر', true],
  ['عبد القادر', 'عبدالقادر', true],
  ['محمد', 'محـــمَّد', true],
  ['352099001761481', '35-209900-176148-1', true],
  ['35 209900 176148 1', '352099001761481', true],
  ['76 1481', '35 209900 176148 1', true],
  ['76 1481', '35 209900 176148 2', false],
  ['mnt 000041', 'MNT-000041', true],
  ['b-7', 'B-7', true],
  ['a52', 'Galaxy A-52', true],
  ['iphone 13 128', 'iPhone 13 Pro 128 Go', true],
  ['3.7v', 'Batterie 3,7V', true],
  ['20w', 'Chargeur 20 W', true],
  ['9c', 'Écran Redmi 9 complet', false],
  ['e\u0301cran', 'Écran', true],
  ['البطارية', 'بطارية آيفون', true],
  ["l'as", 'Hôtel L’As', true],
  ['oeuvrard', 'Œuvrard', true],
  ['œuvrard', 'Oeuvrard', true],
  ['ali', 'Fatima Lina', false],
  ['50%_a', 'Remise 50%_A', true],
  ['50%_a', 'Remise 50xya', false],
  ['a*b', 'axxb', false],
  ['[x]?', 'case [X]? 2', true],
  ['[x]?', 'case x 2', false],
])('looking for %s in %s: %s', async (search, text, found) => {
  const row = await testDatabase().first(sql`SELECT ${contains(sql`${text}`, search)} AS found`, {
    found: integer(),
  });
  // SQLite answers a condition with 1 or 0, hence `Number`. A missing row gives undefined and
  // fails both kinds of case.
  expect(row?.found).toBe(Number(found));
});

// "ohra" does occur once the dividers are gone, but no word of the name begins with it.
it.each([
  ['zohra', true],
  ['ahmed fat', true],
  ['fatimazohra', true],
  ['fatima zohra aitahmed', true],
  ['ohra', false],
  ['ahmedfatima', false],
  ['zohrahmed', false],
])('finds Fatima-Zohra Aït-Ahmed by %s: %s', async (search, found) => {
  // `hasWords` expects names in their normalised form, so this one is already in lower case and
  // without accents.
  const name = sql`${'fatima-zohra ait-ahmed'}`;
  const row = await testDatabase().first(sql`SELECT ${hasWords(name, search)} AS found`, {
    found: integer(),
  });
  expect(row?.found).toBe(Number(found));
});

// In "souad ben aissa", the last word is also tried as "benaissa", which is how it finds a name
// written in one word.
it.each([
  ['amine', 'ahmed lamine', false],
  ['abdelkader', 'hadj abd-el kader', true],
  ['abd el kader', 'abdelkader hadj', true],
  ['benali', "m'hamed ben ali", true],
  ['souad ben aissa', 'benaissa souad', true],
  ['hadj abd el kader', 'abdelkader hadj', true],
  ['عبدالقادر', 'بن علي عبد القادر', true],
  ['عبد القادر', 'عبدالقادر بن علي', true],
  ['قادر', 'عبد القادر', true],
  ['البوعزاوي', 'محمد بوعزاوي', true],
  ['الياس', 'ياسين', false],
  ['عايشه بلقاسم', 'عائشه بلڨاسم', true],
  ['شيماء', 'شيما بن علي', true],
  ['علاء الدين', 'علاءالدين', true],
  ['عبد الرحمن', 'عبد الرحمان', true],
  ['عبدالرحمان', 'بوزيد عبد الرحمن', true],
  ['رحماني', 'عبد الرحمن', false],
  ['بلقاسم', 'بلڤاسم', true],
  ['بلڤاسم', 'بلقاسم', true],
  ['h.b', 'karim h.b', true],
  ['علي/محمد', 'علي/محمد', true],
  ['voisin', 'karim (voisin)', true],
  ['voisin', 'karim «voisin»', true],
  ['fils', 'rachid&fils', true],
  ['mhamed ahmed', 'm`hamed ait–ahmed', true],
])('looking for %s among the words of %s: %s', async (search, name, found) => {
  const row = await testDatabase().first(sql`SELECT ${hasWords(sql`${name}`, search)} AS found`, {
    found: integer(),
  });
  expect(row?.found).toBe(Number(found));
});

it('looks for the beginning of a page that was pasted', async () => {
  const page = 'Ben Ali '.repeat(300);
  // One query joins both conditions with AND, so 1 means that each of them coped with the 600
  // words.
  const row = await testDatabase().first(
    sql`SELECT ${contains(sql`'Ben Ali'`, page)} AND ${hasWords(sql`'ben ali'`, page)} AS found`,
    { found: integer() },
  );
  expect(row?.found).toBe(1);
});
