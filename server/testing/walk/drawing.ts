/** Something on the screen that can be pressed or filled in. */
interface Control {
  readonly press?: () => unknown;
  readonly type?: (value: unknown) => unknown;
  readonly value?: unknown;
}

interface Effect {
  readonly needs: readonly unknown[] | undefined;
  readonly end: unknown;
}

/**
 * A page or dialog as React writes it down without a browser. It forgets the components afterwards, so what their hooks hold is
 * kept here, by their place on the screen.
 */
export class Drawing {
  markup = '';
  /** By their test ids. */
  readonly controls = new Map<string, Control>();
  /** What people were told of. */
  readonly failures: unknown[] = [];
  /** Whether something has changed since it was drawn. */
  isOutdated = true;
  /** Whether some of it is still being read. */
  isLoading = false;
  readonly #states = new Map<string, unknown>();
  readonly #effects = new Map<string, Effect>();
  readonly #due: (() => void)[] = [];

  draw(write: () => string): void {
    current = this;
    this.controls.clear();
    this.isOutdated = false;
    this.isLoading = false;
    this.markup = write();
    for (const run of this.#due.splice(0)) {
      try {
        run();
      } catch {
        // It looks for an element, and there is none.
      }
    }
  }

  readonly outdate = (): void => {
    this.isOutdated = true;
  };

  close(): void {
    for (const effect of this.#effects.values()) end(effect);
  }

  /** `useState` */
  stateAt(place: string, initial: unknown) {
    if (!this.#states.has(place)) this.#states.set(place, resolve(initial));
    const set = (next: unknown) => {
      const latest = this.#states.get(place);
      const value = resolve(next, latest);
      if (Object.is(value, latest)) return;
      this.#states.set(place, value);
      this.outdate();
    };
    return [this.#states.get(place), set] as const;
  }

  /** `useEffect` */
  effectAt(place: string, effect: () => unknown, needs?: readonly unknown[]): void {
    const last = this.#effects.get(place);
    if (last && needs?.every((need, index) => Object.is(need, last.needs?.[index]))) return;
    this.#due.push(() => {
      end(last);
      this.#effects.set(place, { needs, end: effect() });
    });
  }

  /** Notes what a component, or an action that it is given, lets people do. */
  note(props: Props): void {
    for (const list of Object.values(props)) {
      if (Array.isArray(list)) for (const one of list) if (one?.testId && one.onPress) this.note(one);
    }
    const { testId, 'data-testid': name = testId, onPrimary, onChange, checked, value, disabled } = props;
    if (onPrimary) this.controls.set('primary', { press: onPrimary });
    // A component comes before the element that it makes. Only the box of a device knows more than its component.
    if (name === undefined || this.controls.has(name) || 'ticked' in props) return;
    const tick = typeof checked === 'boolean' ? () => onChange?.(!checked) : undefined;
    const press = props.onPress ?? props.onToggle ?? props.onClick ?? tick;
    if (disabled) this.controls.set(name, {});
    else if (press) this.controls.set(name, { press: () => press({ detail: 1 }), value: checked });
    else if (onChange) this.controls.set(name, { type: onChange, value });
  }
}

/** How the app's components are told what to do when they are pressed or filled in. */
interface Props {
  readonly testId?: string;
  readonly 'data-testid'?: string;
  readonly onPress?: (event: object) => unknown;
  readonly onToggle?: (event: object) => unknown;
  readonly onClick?: (event: object) => unknown;
  readonly onPrimary?: () => unknown;
  readonly onChange?: (value: unknown) => unknown;
  readonly checked?: unknown;
  readonly value?: unknown;
  readonly disabled?: boolean;
}

function end(effect: Effect | undefined): void {
  if (typeof effect?.end === 'function') effect.end();
}

function resolve(given: unknown, latest?: unknown): unknown {
  return typeof given === 'function' ? given(latest) : given;
}

let current = new Drawing();

/** The drawing that React is working on. */
export const drawn = (): Drawing => current;
