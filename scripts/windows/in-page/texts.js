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

/** References, dates and amounts that begin on one line and end on the next. */
export function brokenFigures(shown) {
  const figure = /[A-Z]+-\d+(-R?\d+)?|\d+\/\d+\/\d+|\d[\d\s]*(DA|د\.ج)/g;
  return shown.flatMap((element) =>
    [...element.childNodes]
      .filter((node) => node.nodeType === Node.TEXT_NODE)
      .flatMap((node) => [...node.data.matchAll(figure)].filter((found) => isBroken(node, found)))
      .map(([words]) => `broken figure: ${words}`),
  );
}

function isBroken(node, { 0: words, index }) {
  const range = document.createRange();
  range.setStart(node, index);
  range.setEnd(node, index + words.length);
  const lines = [...range.getClientRects()].filter(({ width }) => width > 4);
  return lines.some(({ top }) => top > lines[0].top + lines[0].height / 2);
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
