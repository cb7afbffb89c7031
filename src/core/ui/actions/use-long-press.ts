import { type MouseEvent, type PointerEvent, useEffectEvent, useRef } from 'react';

const holdAfter = 500;
const steady = 10;

/**
 * Handlers for pressing and holding an element. The tap at the end of a long press is ignored.
 *
 *     const longPress = useLongPress(() => edit(item));
 *     <button {...longPress} onClick={() => add(item)}>…</button>
 */
export function useLongPress(onHold: ((target: EventTarget) => void) | undefined) {
  const press = useRef({ x: 0, y: 0, timer: 0, held: false });
  // The handler may have changed since the finger touched the element.
  const holdLatest = useEffectEvent((target: EventTarget) => onHold?.(target));

  function hold(target: EventTarget) {
    letGo();
    if (press.current.held) return;
    press.current.held = true;
    holdLatest(target);
  }

  function letGo() {
    clearTimeout(press.current.timer);
  }

  return {
    onPointerDown({ pointerType, target, clientX: x, clientY: y }: PointerEvent) {
      letGo();
      const waits = onHold && pointerType === 'touch';
      press.current = { x, y, timer: waits ? window.setTimeout(hold, holdAfter, target) : 0, held: false };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > steady) letGo();
    },
    onPointerUp: letGo,
    onPointerCancel: letGo,
    /** Some devices report a long press themselves, perhaps before the timer here. */
    onContextMenu(event: MouseEvent) {
      if (!onHold || !isTouch(event)) return;
      event.preventDefault();
      hold(event.target);
    },
    onClickCapture(event: MouseEvent) {
      const byPointer = event.detail > 0;
      if (press.current.held && byPointer) event.stopPropagation();
    },
  };
}

function isTouch({ nativeEvent }: MouseEvent): boolean {
  return nativeEvent instanceof window.PointerEvent && nativeEvent.pointerType === 'touch';
}
