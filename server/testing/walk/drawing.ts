/** Something on the screen that can be pressed or filled in. */
interface Control {
  readonly press?: () => unknown;
  readonly type?: (value: unknown) => unknown;
  readonly value?: unknown;
}

type Needs = readonly unknown[] | undefined;

interface Effect {
  readonly needs: Needs;
  readonly end: unknown;
}

interface Callback {
  readonly needs: Needs;
  readonly call: unknown;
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
  readonly #callbacks = new Map<string, Callback>();
  readonly #due: (() => void)[] = [];
  /** Those that stand in the names of controls. Each time that something is done, they are others. */
  readonly #ids: string[] = [];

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
  effectAt(place: string, effect: () => unknown, needs: Needs): void {
    const last = this.#effects.get(place);
    if (last && areSame(needs, last.needs)) return;
    this.#due.push(() => {
      end(last);
      this.#effects.set(place, { needs, end: effect() });
    });
  }

  /** The first id is 1. */
  #place(id: string): string {
    if (!this.#ids.includes(id)) this.#ids.push(id);
    return String(this.#ids.indexOf(id) + 1);
  }

  /** `useCallback` */
  callbackAt(place: string, call: unknown, needs: Needs): unknown {
    const last = this.#callbacks.get(place);
    if (last && areSame(needs, last.needs)) return last.call;
    this.#callbacks.set(place, { needs, call });
    return call;
  }

  /** Notes what a component, or an action that it is given, lets people do. */
  note(props: Props): void {
    for (const list of Object.values(props)) {
      if (Array.isArray(list)) for (const one of list) if (one?.testId && one.onPress) this.note(one);
    }
    const { testId, 'data-testid': id = testId, onPrimary, onChange, checked, value, disabled } = props;
    const name = id?.replace(uuid, (one) => this.#place(one));
    if (onPrimary) this.controls.set('primary', { press: onPrimary });
    // A component comes before the element that it makes. Only the box of a device knows more than its component.
    if (name === undefined || this.controls.has(name) || 'ticked' in props) return;
    const tick = typeof checked === 'boolean' ? () => onChange?.(!checked) : undefined;
    const press = props.onPress ?? props.onToggle ?? props.onClick ?? tick;
    if (disabled) this.controls.set(name, {});
    else if (press)
      this.controls.set(name, { press: () => press({ detail: 1 }), value: checked ?? props.selected });
    else if (onChange) this.controls.set(name, { type: onChange, value });
  }
}

const uuid = /[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/g;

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
  readonly selected?: boolean;
  readonly value?: unknown;
  readonly disabled?: boolean;
}

const areSame = (needs: Needs, before: Needs) =>
  needs?.every((need, index) => Object.is(need, before?.[index])) ?? false;

function end(effect: Effect | undefined): void {
  if (typeof effect?.end === 'function') effect.end();
}

function resolve(given: unknown, latest?: unknown): unknown {
  return typeof given === 'function' ? given(latest) : given;
}

let current = new Drawing();

/** The drawing that React is working on. */
export const drawn = (): Drawing => current;
