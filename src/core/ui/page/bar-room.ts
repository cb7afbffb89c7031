const SLOT = 48;
const TITLE = 120;

interface BarContent {
  width: number;
  hasBack: boolean;
  /** The number of controls that are always in the bar. */
  fixed: number;
}

/** How many more icons fit into a phone's bar, next to the 120 px that the title needs. */
export function barRoom({ width, hasBack, fixed }: BarContent): number {
  const start = hasBack ? 56 : 16;
  return Math.max(0, Math.floor((width - start - TITLE) / SLOT) - fixed);
}

/**
 * Whether a title, such as a customer's name, needs more than the three lines that a phone's bar has for it. It is shortened
 * there.
 */
export function isTooLongForBar(title: string): boolean {
  const lines = title.match(/\S.{0,12}(?=\s|$)|\S+/g) ?? [];
  return lines.length > 3;
}
