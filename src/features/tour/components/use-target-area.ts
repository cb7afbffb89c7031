import { useEffect, useEffectEvent, useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import type { TourStep } from '#core/ui/tour-target.ts';
import type { Area } from '../data/bubble-place.ts';

/** The element that a step explains. Undefined if none is visible. */
export function targetOf(step: TourStep): Element | undefined {
  return [...document.querySelectorAll(`[data-tour=${step}]`)].find((target) => target.checkVisibility());
}

/** The element may be missing for a few frames while a phone is rotated and the shell rearranged. */
const FRAMES_WITHOUT = 10;

/** Follows the position of a step's element. Calls `lost` if the element disappears. */
export function useTargetArea(step: TourStep, lost: () => void): Area | undefined {
  const [area, setArea] = useState<Area>();
  const giveUp = useEffectEvent(lost);
  useEffect(() => {
    targetOf(step)?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    let missed = 0;
    let frame = requestAnimationFrame(function measure() {
      const found = targetOf(step)?.getBoundingClientRect();
      if (found && isOnScreen(found)) {
        const { left, top, width, height } = found;
        const next = { left, top, width, height };
        setArea((last) => (sameValue(last, next) ? last : next));
        missed = 0;
      } else if (++missed > FRAMES_WITHOUT) return giveUp();
      frame = requestAnimationFrame(measure);
    });
    return () => cancelAnimationFrame(frame);
  }, [step]);
  return area;
}

function isOnScreen({ width, height, left, right, top, bottom }: DOMRect): boolean {
  return width > 0 && height > 0 && right > 0 && bottom > 0 && left < innerWidth && top < innerHeight;
}
