import { arabicMarks, bareWord, dividers, spellings, typedWords } from '#core/data/typed-words.ts';
import { toArabicDigits } from '#core/l10n/digits.ts';
import { every, joined, type Sql, sql } from './sql.ts';

/** What a word of a name may follow: `Karim «voisin»`, `Rachid&Fils`. Elsewhere such a sign says something, as in `S21+`. */
const beforeWords = `"«“&+${dividers}`;

/** The letters of shorter words stand apart in too many texts. */
const SHORTEST_DIVIDED = 4;

/** As many words as some people write for one: `Abd El Kader`, `Ben Abd El Kader`. */
const MOST_JOINED = 4;

/**
 * Whether a column contains each typed word, whatever its case, accents, spaces, hyphens and apostrophes: "ecran" finds
 * "Écran", "mhamed" "M'hamed", "عبدالقادر" "عبد القادر", and the last digits of an IMEI find it in groups, too. With several
 * columns, each word may be in another.
 *
 *     sql`SELECT * FROM ${parts} WHERE ${contains(sql`name`, search)}`
 *
 * SQLite's own LOWER knows only ASCII, and in an encrypted file each function that makes a text is slow. So patterns list all
 * forms of each letter, and dividers are only taken out of texts that hold the letters in this order.
 */
export function contains(columns: Sql | readonly Sql[], search: string): Sql {
  const texts = [columns].flat();
  const hasAny = (word: string) =>
    joined(
      texts.flatMap((text) => withLigatures(bareWord(word)).map((spelling) => hasWord(text, spelling))),
      ' OR ',
    );
  return every(...typedWords(search).map(hasAny));
}

/** Who types "oeuvrard" also means "Œuvrard", and the other way round. */
function withLigatures(word: string): string[] {
  const apart = word.replaceAll('œ', 'oe').replaceAll('æ', 'ae');
  return [...new Set([apart, apart.replaceAll('oe', 'œ').replaceAll('ae', 'æ')])];
}

function hasWord(column: Sql, word: string): Sql {
  const ways = patternsOf(word).map((pattern) => sql`${column} GLOB ${`*${pattern}*`}`);
  if (word.length >= SHORTEST_DIVIDED) ways.push(isDivided(column, word));
  // "20w" finds "20 W", but "9c" not "9 complet".
  const [, figure, unit] = /^(\d+)(\D+)$/.exec(word) ?? [];
  if (figure && unit) {
    const pattern = `*${patternOf(figure)}[${dividers}]${patternOf(unit)}[^a-zA-Z]*`;
    ways.push(sql`${column} || ' ' GLOB ${pattern}`);
  }
  return sql`${column} GLOB ${inOrder(word)} AND (${joined(ways, ' OR ')})`;
}

/**
 * Whether each typed word begins a word of a name, alone or together with those before it: "zohra ait" finds "Fatima-Zohra
 * Aït-Ahmed", "benali" "Ben Ali", and "souad ben aissa" "Benaïssa Souad". The column holds names as `normaliseSearchName` writes
 * them.
 */
export function hasWords(column: Sql, search: string): Sql {
  const words = typedWords(search);
  const isFound = (_: string, at: number) => {
    const last = words.slice(Math.max(0, at + 1 - MOST_JOINED), at + 1);
    // The word alone comes first: it is found fast, and most names need no more.
    return joined(
      last.map((_, others) => beginsWord(column, last.slice(-1 - others).join(''))),
      ' OR ',
    );
  };
  return every(...words.map(isFound));
}

function beginsWord(column: Sql, typed: string): Sql {
  const word = bareWord(typed);
  const beginning = isArabic(word) ? [word, `ال${word}`] : [word];
  const patterns = beginning
    .flatMap(patternsOf)
    .flatMap((begins) => [`${begins}*`, `*[${beforeWords}]${begins}*`]);
  const written = joined(
    patterns.map((pattern) => sql`${column} GLOB ${pattern}`),
    ' OR ',
  );
  if (word.length < SHORTEST_DIVIDED) return sql`(${column} GLOB ${inOrder(word)} AND (${written}))`;
  // "benali" may begin with the whole word "b", "be", "ben"…
  const beginnings = beginning.flatMap((whole) =>
    Array.from(whole.slice(1), (_, index) => {
      const [first, rest] = [whole.slice(0, index + 1), whole.slice(index + 1)];
      return `*[${dividers}]${patternOf(first)}[${dividers}]${inOrder(rest)}`;
    }),
  );
  return sql`(${column} GLOB ${inOrder(word)} AND (${written} OR (${isDivided(column, word)}
    AND EXISTS (SELECT 1 FROM json_each(${JSON.stringify(beginnings)}) WHERE ' ' || ${column} GLOB value))))`;
}

function isDivided(column: Sql, word: string): Sql {
  const left = isArabic(word) ? arabicMarks + dividers : dividers;
  const whole = Array.from(left).reduce((text, mark) => sql`replace(${text}, ${mark}, '')`, column);
  return sql`(${column} GLOB ${`*[${left}]*`} AND ${whole} GLOB ${`*${patternOf(word)}*`})`;
}

function isArabic(word: string): boolean {
  return /\p{Script=Arabic}/u.test(word);
}

/** A pattern for texts with the letters of a word in this order, whatever is between them. */
function inOrder(word: string): string {
  return `*${Array.from(word, allForms).join('*')}*`;
}

/** A short word may be divided by a space only before a digit: "b7" finds "B 7" and "hb" "H.B", but "ali" not "Fatima Lina". */
function patternsOf(word: string): string[] {
  const places = word.length < SHORTEST_DIVIDED ? Array.from(word, (_, at) => at).slice(1) : [];
  const divided = places.map((at) => {
    const divider = /\d/.test(word[at]!) ? dividers : dividers.trim();
    return `${patternOf(word.slice(0, at))}[${divider}]${patternOf(word.slice(at))}`;
  });
  return [patternOf(word), ...divided];
}

function patternOf(word: string): string {
  return Array.from(word, allForms).join('');
}

function allForms(letter: string): string {
  const forms = letter + spellings.filter((group) => group.includes(letter)).join('');
  const all = [...new Set(forms + forms.toUpperCase() + toArabicDigits(letter))];
  return all.length > 1 || '*?['.includes(letter) ? `[${all.join('')}]` : letter;
}
