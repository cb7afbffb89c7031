const letters = new Intl.Segmenter();

/**
 * Breaks a text into lines that are no wider than told: at line breaks, else between words, and within a word that has
 * no room on a line of its own. Unbroken spaces keep figures in one piece.
 */
export function breakLines(text: string, width: number, measure: (line: string) => number): string[] {
  const fits = (line: string) => measure(line) <= width + 0.01;
  return text.split(/\r?\n/).flatMap((paragraph) => {
    if (fits(paragraph)) return [paragraph];
    const lines: string[] = [];
    let line = '';
    for (const word of paragraph.split(' ')) {
      const longer = line ? `${line} ${word}` : word;
      if (fits(longer)) {
        line = longer;
        continue;
      }
      if (line) lines.push(line);
      const pieces = cutWord(word, fits);
      line = pieces.pop() ?? '';
      lines.push(...pieces);
    }
    return [...lines, line];
  });
}

function cutWord(word: string, fits: (piece: string) => boolean): string[] {
  if (fits(word)) return [word];
  const pieces = [''];
  for (const { segment } of letters.segment(word)) {
    const longer = pieces.at(-1) + segment;
    if (longer === segment || fits(longer)) pieces[pieces.length - 1] = longer;
    else pieces.push(segment);
  }
  return pieces;
}

/** As much of a text as has room on one line, with `…` for the rest. */
export function fitLine(text: string, width: number, measure: (line: string) => number): string {
  if (measure(text) <= width) return text;
  const kept = Array.from(letters.segment(text), ({ segment }) => segment);
  while (kept.length > 0 && measure(`${kept.join('').trimEnd()}…`) > width) kept.pop();
  return `${kept.join('').trimEnd()}…`;
}
