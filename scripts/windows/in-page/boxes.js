const hides = (overflow) => /hidden|clip/.test(overflow);
const scrolls = (overflow) => /auto|scroll/.test(overflow);

/** The box that hides a part of a line for good. What only has to be scrolled is not hidden. */
export function cutterOf(from, line) {
  let { left, right, top, bottom } = line;
  for (let element = from; element; element = element.parentElement) {
    const { overflowX, overflowY, position } = getComputedStyle(element);
    if (overflowX !== 'visible' || overflowY !== 'visible') {
      const edge = edgeOf(element);
      if (hides(overflowX) && (left < edge.left - 2 || right > edge.right + 2)) return edge;
      if (hides(overflowY) && (top < edge.top - 4 || bottom > edge.bottom + 4)) return edge;
      if (scrolls(overflowX)) ({ left, right } = edge);
      if (scrolls(overflowY)) ({ top, bottom } = edge);
    }
    if (position === 'fixed') break;
  }
  return undefined;
}

/** What ends in "…" does so before its padding. */
function edgeOf(element) {
  const { textOverflow, paddingLeft, paddingRight } = getComputedStyle(element);
  const { left, right, top, bottom } = element.getBoundingClientRect();
  if (textOverflow !== 'ellipsis') return { left, right, top, bottom };
  return { left: left + parseFloat(paddingLeft), right: right - parseFloat(paddingRight), top, bottom };
}

/** Whether it need not be scrolled to. */
export function isInSight(element, line) {
  if (!element) return true;
  const { overflowX, overflowY } = getComputedStyle(element);
  const { left, right, top, bottom } = element.getBoundingClientRect();
  const isBeside = scrolls(overflowX) && (line.left < left || line.right > right);
  const isBelow = scrolls(overflowY) && (line.top < top || line.bottom > bottom);
  return !isBeside && !isBelow && isInSight(element.parentElement, line);
}

/** How high the part is that two boxes share, if it is more than an edge. */
export function overlap(one, other) {
  const width = Math.min(one.right, other.right) - Math.max(one.left, other.left);
  const height = Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top);
  return width > 2 && height > 2 ? height : 0;
}

/** Undoes what only code can scroll. */
export function scrollAsPeopleCan(from) {
  for (let box = from.parentElement; box; box = box.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(box);
    if (hides(overflowX)) box.scrollTo({ left: 0, behavior: 'instant' });
    if (hides(overflowY)) box.scrollTo({ top: 0, behavior: 'instant' });
  }
}
