/*
 * Tries the centre of each enabled control and names what lies there instead. A control that is
 * missed gets a second try after scrolling, so the places of `shown` are kept beforehand and
 * restored at the end.
 */
import { scrollAsPeopleCan } from './boxes.js';

const controls = 'button, a[href], input, select, textarea, summary, [role=button], [data-pressable]';

/** Controls that a press cannot reach, however far people scroll. */
export function coveredControls(shown) {
  const places = shown.map((element) => [element, element.scrollLeft, element.scrollTop]);
  const faults = shown
    .filter((element) => element.matches(controls) && !element.disabled && element.offsetWidth > 2)
    .flatMap((control) => {
      // What can be pressed already is not scrolled, which leaves the page still for most controls
      // that follow.
      if (isHit(control)) return [];
      control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
      scrollAsPeopleCan(control);
      if (isHit(control)) return [];
      const cover = hitOf(control);
      return `${cover ? `covered by ${nameOf(cover)}` : 'out of the window'}: ${nameOf(control)}`;
    });
  for (const [element, left, top] of places) element.scrollTo({ left, top, behavior: 'instant' });
  return faults;
}

function isHit(control) {
  const hit = hitOf(control);
  // A press on a label reaches its control as well. Outside the window `hit` is null, which no
  // element contains.
  return control.contains(hit) || [...(control.labels ?? [])].some((label) => label.contains(hit));
}

function hitOf(control) {
  const { left, right, top, bottom } = control.getBoundingClientRect();
  return document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
}

function nameOf(element) {
  const named = element.closest('[data-testid]');
  return element.ariaLabel ?? (element.textContent.trim().slice(0, 40) || named?.dataset.testid);
}
