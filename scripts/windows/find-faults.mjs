/**
 * Gathers, as strings, what is wrong with the page as drawn: texts cut or lying over each other,
 * sideways scrollers without a bar in reach, lists with room for too few rows, and controls that a
 * press misses. The checks share `shown`, the visible elements of the last open popup or else of
 * `#root`, and `styles`, which also tells the helpers where that part of the page ends. Measuring
 * comes first, because the check of controls scrolls the page before it puts the places back. The
 * function runs from its source inside the page, so its helpers are nested and `controls` is
 * handed in.
 */
const controls = 'button, a[href], input, select, textarea, summary, [role=button], [data-pressable]';

/** Says what people cannot read or reach on the open page. Runs in the page, with `controls` as its argument. */
function faultsInPage(controls) {
  const faults = new Set();
  const isOpen = (element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    !element.closest('[inert]');
  const popups = [...document.querySelectorAll('[role=dialog], [role=alertdialog], [role=menu]')];
  // While a popup is open, the page behind it is not examined. The last one in the document wins,
  // so a menu placed after its dialog is taken instead of it.
  const root = popups.findLast(isOpen) ?? document.querySelector('#root');
  const shown = [root, ...root.querySelectorAll('*')].filter(isOpen);
  const styles = new Map(shown.map((element) => [element, getComputedStyle(element)]));
  const scrolls = (overflow) => /auto|scroll/.test(overflow);
  const hides = (overflow) => /hidden|clip/.test(overflow);
  const withMouse = matchMedia('(pointer: fine)').matches;

  const texts = shown.flatMap(linesOf).filter(({ box }) => box.width > 1);
  const whole = texts.filter((text) => {
    const cutter = cutterOf(text);
    // A box less than 2 px wide holds words for screen readers, so a cut there is no fault, though
    // the text still drops out of `whole`.
    const isForReaders = cutter && cutter.clientWidth < 2;
    // What somebody typed may be shortened.
    if (cutter && !isForReaders && !text.element.closest('[dir=auto]'))
      faults.add(`cut ${/\d/.test(text.words) ? 'figure' : 'words'}: ${text.words}`);
    return !cutter;
  });
  const inSight = whole.filter(isInSight);
  for (const [index, text] of inSight.entries()) {
    const other = inSight.slice(index + 1).find((other) => isOver(text, other));
    if (other) faults.add(`words over words: ${text.words} / ${other.words}`);
  }
  for (const [element, { overflowX }] of styles) {
    // Both widths are whole numbers after rounding, so one pixel of difference does not count as
    // overflow.
    if (!withMouse || !scrolls(overflowX) || element.scrollWidth <= element.clientWidth + 1) continue;
    // A long table has its scrollbar after it.
    const bar = [element, element.nextElementSibling].find(
      (one) => one?.offsetHeight - one?.clientHeight > 4,
    );
    const name = element.dataset.testid ?? element.className;
    const isInSight = element.getBoundingClientRect().top < innerHeight;
    if (!bar) faults.add(`no scrollbar: ${name}`);
    else if (isInSight && bar.getBoundingClientRect().bottom > innerHeight)
      faults.add(`scrollbar out of sight: ${name}`);
  }
  for (const list of shown.filter(({ dataset }) => /^tvx-data-list.(table|cards)$/.test(dataset.testid))) {
    const rows = [...list.querySelectorAll('[data-row]')];
    const head = list.querySelector('thead')?.offsetHeight ?? 0;
    const { top, bottom } = list.getBoundingClientRect();
    // In a window 800 px high, a list that starts at 500 and runs past the end, with a head of 40
    // and rows of 100, has floor(260 / 100) = 2 rows of room: a fault once it holds 3. Without
    // rows this is NaN, and the comparison below is false.
    const room = Math.floor((Math.min(bottom, innerHeight) - top - head) / rows[0]?.offsetHeight);
    // Otherwise the page scrolls, not the list.
    if (list.scrollHeight > list.clientHeight + 1 && room < Math.min(3, rows.length))
      faults.add(`room for ${room} rows`);
  }
  const places = shown.map((element) => [element, element.scrollLeft, element.scrollTop]);
  for (const control of shown.filter((element) => element.matches(controls) && !element.disabled)) {
    const cover = coverOf(control);
    if (cover) faults.add(`${cover}: ${nameOf(control)}`);
  }
  for (const [element, left, top] of places) element.scrollTo({ left, top, behavior: 'instant' });
  return [...faults];

  function linesOf(element) {
    // Only the element's own text nodes count, so words are not found again for its ancestors. A
    // node that wraps gives a box for each line, with the words of the whole node.
    return [...element.childNodes].flatMap((node) => {
      const words = node.nodeType === Node.TEXT_NODE ? node.data.trim() : '';
      if (!/[\p{L}\p{N}]/u.test(words)) return [];
      const range = document.createRange();
      range.selectNodeContents(node);
      return [...range.getClientRects()].map((box) => ({ element, words, box }));
    });
  }

  /** The element whose edge hides a part of a text for good. What only has to be scrolled is not hidden. */
  function cutterOf({ element: from, box }) {
    let { left, right, top, bottom } = box;
    for (let element = from; styles.has(element); element = element.parentElement) {
      const { overflowX, overflowY, position } = styles.get(element);
      const edge = element.getBoundingClientRect();
      if (hides(overflowX) && (left < edge.left - 2 || right > edge.right + 2)) return element;
      if (hides(overflowY) && (top < edge.top - 4 || bottom > edge.bottom + 4)) return element;
      // From here up the scroller's edges stand for the text, which can be brought anywhere
      // between them. A text at 900 px in a list from 100 to 500 goes on as 100 to 500, and an
      // outer box that hides cuts it only if it ends above 496 or starts below 104.
      if (scrolls(overflowX)) ({ left, right } = edge);
      if (scrolls(overflowY)) ({ top, bottom } = edge);
      if (position === 'fixed') break;
    }
    return undefined;
  }

  /** Whether it need not be scrolled to. */
  function isInSight({ element, box }) {
    if (!styles.has(element)) return true;
    const { top, bottom } = element.getBoundingClientRect();
    const isHere = !scrolls(styles.get(element).overflowY) || (box.top >= top && box.bottom <= bottom);
    return isHere && isInSight({ element: element.parentElement, box });
  }

  function isOver({ element, box }, other) {
    const width = Math.min(box.right, other.box.right) - Math.max(box.left, other.box.left);
    const height = Math.min(box.bottom, other.box.bottom) - Math.max(box.top, other.box.top);
    const isNear = width > 2 && height > Math.min(box.height, other.box.height) / 2;
    return isNear && element !== other.element && layerOf(element) === layerOf(other.element);
  }

  /** What floats may cover the rest, which scrolls away under it. */
  function layerOf(element) {
    // A text with no float above it gets the first ancestor outside `styles`, as a rule the root's
    // parent, so such texts count as one layer.
    const floats = /sticky|fixed|absolute/.test(styles.get(element)?.position);
    return floats || !styles.has(element) ? element : layerOf(element.parentElement);
  }

  /** Why a press cannot reach a control, however far people scroll. */
  function coverOf(control) {
    if (control.offsetWidth < 2 || isHit(control)) return undefined;
    // This moves boxes with hidden overflow too, so they go back to their start before the second
    // try.
    control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
    // People cannot scroll these.
    for (let box = control.parentElement; box; box = box.parentElement)
      if (hides(getComputedStyle(box).overflow)) box.scrollTo({ left: 0, top: 0, behavior: 'instant' });
    const cover = isHit(control) ? undefined : hitOf(control);
    if (cover === null) return 'out of the window';
    return cover && `covered by ${nameOf(cover)}`;
  }

  function hitOf(control) {
    const { left, right, top, bottom } = control.getBoundingClientRect();
    return document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
  }

  function isHit(control) {
    const hit = hitOf(control);
    return control.contains(hit) || [...(control.labels ?? [])].some((label) => label.contains(hit));
  }

  function nameOf(element) {
    const named = element.closest('[data-testid]');
    return element.ariaLabel ?? (element.textContent.trim().slice(0, 40) || named?.dataset.testid);
  }
}

export const findFaults = (page) => page.evaluate(faultsInPage, controls);
