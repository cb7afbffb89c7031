const letters = new Intl.Segmenter();

type Fits = (line: string) => boolean;

/** Where a line can be broken: first at spaces, then at non-breaking spaces, and in the end anywhere. */
const places = [' ', '\u00a0', ''];

/**
 * Breaks a text into lines that fit the width. A text such as `MNT-000123 · Samsung A52` is preferably broken at the
 * dot, if that does not need more lines.
 */
export function breakLines(text: string, width: number, measure: (line: string) => number): string[] {
  const fits: Fits = (line) => measure(line) <= width + 0.01;
  return text.split(/\r?\n/).flatMap((paragraph) => {
    const byWord = fill(paragraph, fits, places);
    const byFact = fill(paragraph, fits, [' · ', ...places]);
    return byFact.length > byWord.length ? withoutLooseDots(byWord) : byFact;
  });
}

/** Removes dots between facts where a line break already separates them. */
function withoutLooseDots(lines: readonly string[]): string[] {
  return lines.map((line, index) => {
    const begun = index > 0 ? line.replace(/^· /, '') : line;
    return index < lines.length - 1 ? begun.replace(/ ·$/, '') : begun;
  });
}

function fill(text: string, fits: Fits, [separator, ...finer]: readonly string[]): string[] {
  if (separator === undefined || fits(text)) return [text];
  const parts = separator ? text.split(separator) : lettersOf(text);
  const lines: string[] = [];
  let line = '';
  for (const part of parts) {
    const longer = line ? line + separator + part : part;
    if (fits(longer)) {
      line = longer;
      continue;
    }
    if (line) lines.push(line);
    const pieces = fill(part, fits, finer);
    line = pieces.pop() ?? '';
    lines.push(...pieces);
  }
  return [...lines, line];
}

/** Shortens a text to one line with `…`, but keeps its `end`. */
export function fitLine(text: string, width: number, measure: (line: string) => number, end = ''): string {
  if (measure(text) <= width) return text;
  const kept = lettersOf(text.slice(0, text.length - end.length));
  while (kept.length > 0 && measure(shortened(kept, end)) > width) kept.pop();
  return shortened(kept, end);
}

function shortened(kept: readonly string[], end: string): string {
  return `${kept.join('').replace(/[\s·]+$/, '')}…${end}`;
}

/** The characters as people see them: a letter and its accent count as one. */
function lettersOf(text: string): string[] {
  return Array.from(letters.segment(text), ({ segment }) => segment);
}
