import { cutterOf, isInSight, overlap } from './boxes.js';

/** Figures and words that end in "…" or at an edge. What somebody typed may do so. */
export function cutTexts(shown) {
  return shown.flatMap(textsOf).flatMap(({ element, words, lines }) => {
    const cutters = lines.map((line) => cutterOf(element, line));
    // What nobody sees any part of is hidden on purpose.
    const isSeen = lines.some((line, place) => !cutters[place] || overlap(line, cutters[place]) > 0);
    if (!isSeen || !cutters.some(Boolean) || element.closest('[dir=auto]')) return [];
    return `cut ${/\d/.test(words) ? 'figure' : 'words'}: ${words}`;
  });
}

export function textsOverTexts(shown) {
  const lines = shown
    .flatMap(textsOf)
    .flatMap(({ element, words, lines }) =>
      lines
        .filter((line) => !cutterOf(element, line) && isInSight(element, line))
        .map((line) => ({ element, words, line, layer: layerOf(element) })),
    );
  return lines.flatMap((one, index) =>
    lines
      .slice(index + 1)
      .filter((other) => one.element !== other.element && one.layer === other.layer)
      .filter((other) => overlap(one.line, other.line) > one.line.height / 2)
      .map((other) => `words over words: ${one.words} / ${other.words}`),
  );
}

function textsOf(element) {
  return [...element.childNodes].flatMap((node) => {
    const words = node.nodeType === Node.TEXT_NODE ? node.data.trim() : '';
    if (!/[\p{L}\p{N}]/u.test(words)) return [];
    const range = document.createRange();
    range.selectNodeContents(node);
    // Marks of direction have boxes of their own.
    return [{ element, words, lines: [...range.getClientRects()].filter(({ width }) => width > 4) }];
  });
}

/** What floats may cover the rest, which scrolls away under it. */
function layerOf(element) {
  if (!element || /sticky|fixed|absolute/.test(getComputedStyle(element).position)) return element;
  return layerOf(element.parentElement);
}
