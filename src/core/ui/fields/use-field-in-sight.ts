import { useEffect } from 'react';
import { isTyping } from './is-typing.ts';

/**
 * Keeps the field that somebody types into in sight while the keyboard opens, or when a message below takes some of its room.
 * Browsers only see to the line with the caret.
 */
export function useFieldInSight(): void {
  useEffect(() => {
    let bottom = 0;
    const observer = new ResizeObserver(([entry]) => {
      const before = bottom;
      bottom = entry!.target.getBoundingClientRect().bottom;
      const field = isTyping() ? document.activeElement! : undefined;
      const box = field?.getBoundingClientRect();
      if (box && box.bottom > bottom && box.top < before) field?.scrollIntoView({ block: 'nearest' });
    });
    const follow = () => {
      observer.disconnect();
      const scroller = isTyping() && scrollerOf(document.activeElement!);
      if (!scroller) return;
      bottom = scroller.getBoundingClientRect().bottom;
      observer.observe(scroller);
    };
    follow();
    addEventListener('focusin', follow);
    return () => {
      removeEventListener('focusin', follow);
      observer.disconnect();
    };
  }, []);
}

/** The part of the page that scrolls with an element. */
function scrollerOf(element: Element): Element | undefined {
  const around = element.parentElement;
  if (!around) return undefined;
  return /auto|scroll/.test(getComputedStyle(around).overflowY) ? around : scrollerOf(around);
}
