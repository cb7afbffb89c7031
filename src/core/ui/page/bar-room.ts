const SLOT = 48;
const TITLE = 120;
const LEAST_TITLE = 64;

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

/** The width of a title whose longest word just fits in the smallest letters that people can read. */
export function leastTitleWidth(title: string): number {
  if (isTooLongForBar(title)) return LEAST_TITLE;
  const letter = isReference(title) ? 8.6 : 7.4;
  const words = withoutVowelSigns(title).split(' ');
  return Math.max(LEAST_TITLE, ...words.map(({ length }) => Math.ceil(length * letter)));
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
  const lines = withoutVowelSigns(title).match(/\S.{0,12}(?=\s|$)|\S+/g) ?? [];
  return lines.length > 3;
}
