import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';

/**
 * Makes a group of chips a single stop for the Tab key. The arrow keys move between the chips.
 *
 *     <div role="group" {...useChipKeys()}>{chips}</div>
 */
export function useChipKeys() {
  const group = useRef<HTMLDivElement>(null);
  const chips = () => [...group.current!.querySelectorAll<HTMLElement>('button[aria-pressed]')];

  function stopAt(stop: HTMLElement | undefined) {
    for (const chip of chips()) chip.tabIndex = chip === stop ? 0 : -1;
  }
  // Other choices on the page can add or remove chips.
  useLayoutEffect(() => {
    const all = chips();
    const isChosen = (chip: HTMLElement) => chip.ariaPressed === 'true';
    stopAt(all.find((chip) => chip === document.activeElement) ?? all.find(isChosen) ?? all[0]);
  });

  function move(event: KeyboardEvent) {
    const forward = document.dir === 'rtl' ? 'ArrowLeft' : 'ArrowRight';
    const all = chips();
    const index = all.indexOf(event.target as HTMLElement);
    if (index < 0 || !['ArrowLeft', 'ArrowRight'].includes(event.key)) return;
    event.preventDefault();
    const next = all.at((index + (event.key === forward ? 1 : -1)) % all.length);
    stopAt(next);
    next?.focus();
  }
  return { ref: group, onKeyDown: move };
}
