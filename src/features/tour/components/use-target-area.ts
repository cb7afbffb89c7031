import { useEffect, useEffectEvent, useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import type { TourStep } from '#core/ui/tour-target.ts';
import type { Area } from '../data/bubble-place.ts';

/** The control of the shell that a step points at; nothing while none of that kind can be seen. */
export function targetOf(step: TourStep): Element | undefined {
  return [...document.querySelectorAll(`[data-tour=${step}]`)].find((target) => target.checkVisibility());
}

/** While a phone is being turned, the shell puts its controls in other places. */
const FRAMES_WITHOUT = 10;

/** Where a step's target is, wherever it moves to. `lost` is called once it is not there any more. */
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
