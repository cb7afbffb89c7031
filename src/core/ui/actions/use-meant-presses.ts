import { useEffect } from 'react';
import { keysOf } from '../page/shortcut-keys.ts';

/** A double click: nobody presses twice as quickly and means two things. Who knows the way by heart is hardly slower. */
const DOUBLE_MS = 350;
/** Nobody sees that something has changed, and presses it, sooner. A slow phone may need a second until it has changed. */
const SEEN_MS = 200;
/** Nobody has read what a new button does, and pressed it, sooner. */
const READ_MS = 1000;
/** Whoever goes on pressing gets through, or a button would seem to be broken. */
const LONGEST_MS = 2000;
/** No hand presses a key so soon after the focus has moved. */
const AIDED_MS = 50;

const controls =
  'a, button, label, input, select, textarea, tr, [role=button], [role=option], [role^=menuitem]';
/** Keys that press what has the focus, or save. */
const pressing = new Set(['Enter', ' ', 'Ctrl+Enter', 'Ctrl+S']);
const modifiers = new Set(['Control', 'Shift', 'Alt', 'Meta', 'AltGraph']);

/** What a press concerns: a control with what it does at that moment, or what is around. */
interface Thing {
  readonly element: Element;
  readonly does: string | undefined;
}

/** Presses that follow each other in the same place, or with the same key. They all mean what the first one pressed. */
interface Burst {
  readonly pressed: Thing;
  /** When that was pressed last. */
  meantAt: number;
  /** The last press, also if it was ignored. */
  lastAt: number;
  /** When something else was shown in its place. */
  changedAt: number;
}

/**
 * A press counts for what stood there when it was begun. Where a button has just changed its meaning, or has appeared in the
 * place of another, the second of two hasty presses does nothing, whether by key, finger or mouse. A key that is held presses
 * once. What stays as it is can be pressed as fast as anybody likes: the `+` of a quantity, the digits of a PIN.
 *
 * It holds for the whole app by itself. Buttons say what they do in `data-does`. What can't be taken back is `data-grave`: it
 * waits until somebody can have read it. All else only ignores the second half of a double click, so nobody who knows their way
 * is held up.
 */
export function useMeantPresses(): void {
  useEffect(() => {
    const end = new AbortController();
    const options = { capture: true, signal: end.signal };
    const presses = new PointerPresses();
    addEventListener('pointerdown', presses.begin, options);
    addEventListener('pointermove', presses.move, options);
    // Whoever scrolls aims at what comes up.
    for (const type of ['pointercancel', 'wheel'] as const)
      addEventListener(type, presses.forget, { ...options, passive: true });
    // Whoever has typed something since means the next press.
    addEventListener('input', ({ target }) => isText(target) && presses.forget(), options);
    for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click'] as const)
      addEventListener(type, presses.goOn, options);
    const keys = new KeyPresses();
    addEventListener('focusin', keys.noteFocus, options);
    for (const type of ['pointerdown', 'input'] as const) addEventListener(type, keys.forget, options);
    addEventListener('keydown', keys.hear, options);
    return () => {
      end.abort();
      presses.forget();
    };
  }, []);
}

interface PointerBurst extends Burst {
  readonly x: number;
  readonly y: number;
  /** How far off the next press can be without being aimed at something else. */
  readonly reach: number;
}

class PointerPresses {
  #burst: PointerBurst | undefined;
  #ignores = false;
  /** What the mouse pressed before is gone, such as the button of a dialog that it has closed. */
  #isGone = false;
  readonly #holds = new Map<Element, Animation>();
  #frame = 0;

  readonly begin = ({ target, clientX: x, clientY: y, pointerType, timeStamp: at }: PointerEvent): void => {
    const thing = thingAt(target);
    const burst = this.#burst;
    this.#isGone = pointerType === 'mouse' && burst?.pressed.element.isConnected === false;
    const isNear = burst && distance(burst, { x, y }) <= burst.reach;
    // A finger finds what is below the held button first, and the button itself as soon as it is released.
    const isBelow = (held: Element) =>
      target instanceof Element && target.contains(held) && covers(held, x, y);
    const isHeld = [...this.#holds].some(([held, { playState }]) => playState === 'running' && isBelow(held));
    this.#ignores =
      burst !== undefined &&
      (isHeld || (at < heldUntil(burst, isGrave(thing)) && isOther(burst, thing, isNear)));
    if (burst && (this.#ignores || (isNear && isSame(burst.pressed, thing)))) {
      burst.lastAt = at;
      if (!this.#ignores) burst.meantAt = at;
      return;
    }
    this.forget();
    const reach = pointerType === 'mouse' ? 16 : 40;
    this.#burst = {
      pressed: thing,
      meantAt: at,
      lastAt: at,
      changedAt: Number.POSITIVE_INFINITY,
      x,
      y,
      reach,
    };
    this.#frame = requestAnimationFrame(this.#watch);
  };

  /** The rest of a press: the focus, and the click. */
  readonly goOn = (event: MouseEvent): void => {
    // The second half of a double click then gives nothing else the focus either.
    if (this.#isGone && event.type === 'mousedown' && event.detail > 1) this.#ignores = true;
    // Screen readers click without a pointer.
    if (this.#ignores && (event.type !== 'click' || event.detail > 0)) swallow(event);
  };

  /** Whoever aims at something else means it. */
  readonly move = ({ clientX: x, clientY: y, pointerType }: PointerEvent): void => {
    const burst = this.#burst;
    if (burst && pointerType === 'mouse' && distance(burst, { x, y }) > burst.reach) this.forget();
  };

  readonly forget = (): void => {
    this.#burst = undefined;
    cancelAnimationFrame(this.#frame);
    for (const hold of this.#holds.values()) hold.cancel();
    this.#holds.clear();
  };

  /**
   * What would be ignored is shown: what can't be taken back is pale, and the mouse pointer is no hand. Whoever waits until a
   * button can be pressed, as tests do, waits for it.
   */
  readonly #watch = (): void => {
    const burst = this.#burst;
    const now = performance.now();
    if (!burst || now - burst.lastAt > READ_MS) return;
    // Until its work is done, the button has not become what it will be. One that went away meanwhile looks busy for ever, one
    // behind a question until that is answered.
    const { element } = burst.pressed;
    if (element.checkVisibility() && element.matches('[aria-busy=true]:not([aria-hidden=true] *)')) {
      burst.meantAt = now;
      burst.lastAt = now;
    }
    // What is held already is not found at its point.
    const shown = thingAt(document.elementFromPoint(burst.x, burst.y));
    if (!isSame(burst.pressed, shown)) burst.changedAt = Math.min(burst.changedAt, now);
    for (const thing of [thingAt(element), shown]) {
      const isHeld = this.#holds.get(thing.element)?.playState === 'running';
      if (isHeld || !isOther(burst, thing, true)) continue;
      const duration = heldUntil(burst, isGrave(thing)) - now;
      if (duration <= 0) continue;
      const looks = isGrave(thing) ? { opacity: [0.5, 0.5] } : {};
      const hold = thing.element.animate({ pointerEvents: ['none', 'none'], ...looks }, duration);
      this.#holds.set(thing.element, hold);
    }
    this.#frame = requestAnimationFrame(this.#watch);
  };
}

const isText = (target: EventTarget | null) =>
  target instanceof Element && target.matches('textarea, input:not([type=checkbox], [type=radio])');

const distance = (one: { x: number; y: number }, other: { x: number; y: number }) =>
  Math.hypot(one.x - other.x, one.y - other.y);

function covers(element: Element, x: number, y: number): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return left <= x && x <= right && top <= y && y <= bottom;
}

/** Whether a press concerns something that was not there, or did something else, when the first one was begun. */
function isOther({ pressed, x, y }: PointerBurst, thing: Thing, isNear: boolean | undefined): boolean {
  if (!thing.element.matches(controls) || isSame(pressed, thing)) return false;
  const hasChanged = thing.element === pressed.element;
  return hasChanged || (isNear === true && !isSame(pressed, thingAt(document.elementFromPoint(x, y))));
}

class KeyPresses {
  #burst: (Burst & { readonly keys: string }) | undefined;
  #focusedAt = Number.NEGATIVE_INFINITY;

  readonly noteFocus = ({ timeStamp }: FocusEvent): void => {
    this.#focusedAt = timeStamp;
  };

  /** Whoever does something else in between means the next key. */
  readonly forget = (): void => {
    this.#burst = undefined;
  };

  readonly hear = (event: KeyboardEvent): void => {
    if (modifiers.has(event.key) || event.isComposing) return;
    const keys = keysOf(event);
    const last = this.#burst;
    if (!pressing.has(keys)) {
      this.forget();
      return;
    }
    const { timeStamp: at } = event;
    const thing = thingAt(event.target);
    const isOnSame = last !== undefined && isSame(last.pressed, thing);
    // Held down it writes blanks and lines, or scrolls.
    const goesOn = thing.element.matches('textarea') || (keys === ' ' && !thing.element.matches('a, button'));
    const isHeld = event.repeat && !(isOnSame && goesOn);
    // What presses for somebody, such as voice control, chooses the button right before.
    const isChosen = thing.element !== last?.pressed.element && at - this.#focusedAt < AIDED_MS;
    const isSettling = thing.does !== undefined && getComputedStyle(thing.element).pointerEvents === 'none';
    const saves = keys.startsWith('Ctrl') || thing.element.matches('[role=dialog] :is(input, textarea)');
    const isHasty =
      last?.keys === keys && !isOnSame && !isChosen && at < heldUntil(last, saves || isGrave(thing));
    if (isHeld || isHasty || (isSettling && !isChosen)) {
      if (last) last.lastAt = at;
      swallow(event);
    } else {
      this.#burst = { pressed: thing, keys, meantAt: at, lastAt: at, changedAt: at };
    }
  };
}

function thingAt(target: EventTarget | null): Thing {
  const place = target instanceof Element ? target : document.documentElement;
  const element = place.closest(controls) ?? place;
  return { element, does: element.getAttribute('data-does') ?? undefined };
}

const isSame = (one: Thing, other: Thing) => one.element === other.element && one.does === other.does;

const isGrave = ({ element }: Thing) => element.matches('[data-grave]');

/** Until when nobody can have meant a new thing yet. */
function heldUntil({ meantAt, lastAt, changedAt }: Burst, isGrave: boolean): number {
  const readAt = Math.min(lastAt + READ_MS, meantAt + LONGEST_MS);
  return isGrave ? readAt : Math.max(meantAt + DOUBLE_MS, Math.min(changedAt + SEEN_MS, readAt));
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
