const SLOT = 48;
const TITLE = 120;
const LEAST_TITLE = 64;
const LINES = 3;

interface BarContent {
  width: number;
  hasBack: boolean;
  /** The number of controls that are always in the bar. */
  fixed: number;
  /** What the title needs. */
  title?: number;
}

/** How many more icons fit into a phone's bar, next to the title. */
export function barRoom({ width, hasBack, fixed, title = TITLE }: BarContent): number {
  const start = hasBack ? 56 : 16;
  return Math.max(0, Math.floor((width - start - title) / SLOT) - fixed);
}

/**
 * The width in which a title has room on three lines, no word broken, in the smallest letters that people can read. If a bar
 * usually has room for the title and its count on one line, it is the width of that.
 */
export function leastTitleWidth(title: string, count?: number): number {
  if (isTooLongForBar(title)) return LEAST_TITLE;
  const line = withoutVowelSigns(title).length * 7.4 + digitsOf(count) * 7.2;
  if (count !== undefined && line <= TITLE) return Math.max(LEAST_TITLE, Math.ceil(line));
  let letters = Math.max(...title.split(' ').map((word) => withoutVowelSigns(word).length));
  while (linesOf(title, letters) > LINES) letters++;
  return Math.max(LEAST_TITLE, Math.ceil(letters * (isReference(title) ? 8.6 : 7.4)));
}

/** How many digits are as wide as a count with its frame. */
export function digitsOf(count: number | undefined): number {
  return count === undefined ? 0 : String(count).length + 3.5;
}

/** Such as `MNT-000042`. Its capitals are wider than other letters. */
export function isReference(title: string): boolean {
  return /^\S*\d\S*$/.test(title);
}

/** Arabic ones stand above or below their letter. */
export function withoutVowelSigns(title: string): string {
  return title.replaceAll(/\p{M}/gu, '');
}

/**
 * Whether a title, such as a customer's name, needs more than the three lines that a phone's bar has for it. It is shortened
 * there.
 */
export function isTooLongForBar(title: string): boolean {
  return linesOf(title, 13) > LINES;
}

function linesOf(title: string, letters: number): number {
  const line = new RegExp(`\\S.{0,${letters - 1}}(?=\\s|$)|\\S+`, 'g');
  return withoutVowelSigns(title).match(line)?.length ?? 0;
}
