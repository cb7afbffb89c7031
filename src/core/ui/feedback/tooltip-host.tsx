import { Tooltip as Base } from '@base-ui/react/tooltip';
import { useEffect, useEffectEvent, useState } from 'react';
import { useDelay } from '../timers/use-delay.ts';
import styles from './tooltip-host.module.css';

/**
 * Draws the tooltips, of which only one is visible at a time. Controls only carry their text, so that lists with hundreds of
 * them stay fast.
 */
export function TooltipHost() {
  const [control, setControl] = useState<HTMLElement>();
  const show = useDelay(setControl, 600);
  // Leaves time to move the pointer onto the tooltip, as people who magnify the screen must be able to read it.
  const hide = useDelay(() => setControl(undefined), 100);

  const hover = useEffectEvent(({ target, pointerType }: PointerEvent) => {
    const under = pointerType === 'touch' ? undefined : closest(target, '[data-tooltip], [role=tooltip]');
    const stays = under !== undefined && (under === control || !under.dataset.tooltip);
    if (stays) hide.cancel();
    else hide.start();
    if (under && !stays) show.start(under);
    else show.cancel();
  });
  const focus = useEffectEvent(({ target }: FocusEvent) => {
    if (closest(target, ':focus-visible')) setControl(closest(target, '[data-tooltip]'));
  });
  const drop = useEffectEvent(() => {
    show.cancel();
    setControl(undefined);
  });
  useEffect(() => {
    const end = new AbortController();
    const options = { signal: end.signal, capture: true };
    addEventListener('pointerover', (event) => hover(event), options);
    addEventListener('focusin', (event) => focus(event), options);
    for (const touch of ['pointerdown', 'keydown', 'focusout'])
      addEventListener(touch, () => drop(), options);
    return () => end.abort();
  }, []);

  if (!control) return null;
  return (
    <Base.Root open>
      <Base.Portal>
        <Base.Positioner anchor={control} sideOffset={4} className={styles.positioner}>
          <Base.Popup role="tooltip" className={styles.tooltip}>
            {control.dataset.tooltip}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  );
}

function closest(target: EventTarget | null, selector: string): HTMLElement | undefined {
  return (target instanceof Element && target.closest<HTMLElement>(selector)) || undefined;
}
