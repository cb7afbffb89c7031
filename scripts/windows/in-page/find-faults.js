/*
 * Runs the checks one after another over the same list of visible elements, taken from the last
 * open popup or else from `#root`, and returns their messages without duplicates. Each check
 * returns strings, and an empty array stands for no fault. The check of controls comes last, since
 * it is the one that scrolls while it works.
 */
import { coveredControls } from './covered-controls.js';
import { brokenFigures, cutTexts, textsOverTexts } from './texts.js';

/** What people cannot read or reach on the page that is open, or in its dialog. */
export function findFaults() {
  const popups = [...document.querySelectorAll('[role=dialog], [role=alertdialog], [role=menu]')];
  const root = popups.findLast(isOpen) ?? document.querySelector('#root');
  const shown = [root, ...root.querySelectorAll('*')].filter(isOpen);
  const faults = [
    ...cutTexts(shown),
    ...brokenFigures(shown),
    ...textsOverTexts(shown),
    ...missingScrollbars(shown),
    ...shortLists(shown),
    ...coveredControls(shown),
  ];
  return [...new Set(faults)];
}

function isOpen(element) {
  const isVisible = element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  return isVisible && !element.closest('[inert]');
}

function missingScrollbars(shown) {
  // Touch screens are left out, as their scrollbars usually take no room and people swipe instead.
  if (!matchMedia('(pointer: fine)').matches) return [];
  return shown.flatMap((element) => {
    const scrolls = /auto|scroll/.test(getComputedStyle(element).overflowX);
    if (!scrolls || element.scrollWidth <= element.clientWidth + 1) return [];
    // A long table has its scrollbar after it.
    const bars = [element, element.nextElementSibling].filter(
      (one) => one?.offsetHeight - one?.clientHeight > 4,
    );
    // People scroll to its first row before they look for more columns.
    const isBelow = element.getBoundingClientRect().top > innerHeight - 100;
    const name = element.dataset.testid ?? element.className;
    if (bars.length === 0) return `no scrollbar: ${name}`;
    // Where both have a bar, the element's own comes first and decides. A table that starts at 750
    // px in a window of 800 is passed over, since 750 is more than 700.
    return isBelow || bars[0].getBoundingClientRect().bottom <= innerHeight
      ? []
      : `scrollbar out of sight: ${name}`;
  });
}

function shortLists(shown) {
  return shown.flatMap((list) => {
    const rows = list.querySelectorAll('[data-row]');
    // Otherwise the page scrolls, not the list.
    const scrolls = /^tvx-data-list/.test(list.dataset.testid) && list.scrollHeight > list.clientHeight + 1;
    // Leaving here without rows keeps `rows[0]` below from being undefined.
    if (!scrolls || rows.length === 0) return [];
    const { top, bottom } = list.getBoundingClientRect();
    const head = list.querySelector('thead')?.offsetHeight ?? 0;
    const room = Math.floor((Math.min(bottom, innerHeight) - top - head) / rows[0].offsetHeight);
    return room < Math.min(3, rows.length) ? `room for ${room} rows` : [];
  });
}
