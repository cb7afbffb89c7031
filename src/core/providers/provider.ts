/**
 * Subscribes to a source of values. Returns the function that ends the subscription. `isHidden` says whether only pages that
 * nobody sees at the moment use them.
 */
export type Stream<T> = (
  emit: (value: T) => void,
  fail: (error: unknown) => void,
  isHidden?: () => boolean,
) => () => void;

/** The state of a live provider. It keeps its last data while it reloads, and after a failure. */
export type Live<T> =
  | { readonly status: 'loading'; readonly data?: T }
  | { readonly status: 'data'; readonly data: T }
  | { readonly status: 'error'; readonly error: unknown; readonly data?: T };

/** A named service, state or live value. It is built when a container is first asked for it. */
export interface Provider<V> {
  readonly name: string;
  readonly kind: 'service' | 'state' | 'live';
  readonly build: (ref: Ref) => unknown;
  /** Dropped soon after its last watcher. Otherwise it stays as long as the container. */
  readonly whileWatched: boolean;
  /** For a member of a family: the family, and its argument. */
  readonly member?: { readonly family: Family<never, unknown>; readonly argument: unknown };
  readonly valueType?: V;
}

export interface StateProvider<V> extends Provider<V> {
  readonly kind: 'state';
}

export type LiveProvider<T> = Provider<Live<T>>;

/** How a provider uses others while it is built, and later. */
export interface Ref {
  /** The value of another provider. When that changes, this one is built again. */
  watch<V>(provider: Provider<V>): V;
  /** The present value, without following its changes. */
  read<V>(provider: Provider<V>): V;
  /** Calls `changed` after each change, without building this provider again. */
  listen<V>(provider: Provider<V>, changed: (value: V) => void): void;
  set<V>(provider: StateProvider<V>, next: V | ((current: V) => V)): void;
  /** Called when this provider is dropped or built again. */
  onDispose(release: () => unknown): void;
}

interface Options {
  whileWatched?: boolean;
}

/**
 * A service, or a value derived from others.
 *
 *     const clockProvider = service('clock', () => systemClock);
 *     const greetingProvider = service('greeting', (ref) => `Bonjour ${ref.watch(nameProvider)}`);
 */
export function service<V>(name: string, build: (ref: Ref) => V, options: Options = {}): Provider<V> {
  return { name, kind: 'service', build, whileWatched: options.whileWatched ?? false };
}

/** A value that screens change: `container.set(searchProvider, 'écran')`. */
export function state<V>(name: string, initial: (ref: Ref) => V, options: Options = {}): StateProvider<V> {
  return { name, kind: 'state', build: initial, whileWatched: options.whileWatched ?? false };
}

/**
 * A value that arrives later and keeps changing. Watchers get a `Live<T>`. It is dropped after its last watcher unless
 * `whileWatched` is false.
 *
 *     const openCasesProvider = live('openCases', (ref) => ref.watch(appDatabaseProvider).watch(loadOpenCases));
 */
export function live<T>(
  name: string,
  build: (ref: Ref) => Stream<T> | Promise<T>,
  options: Options = {},
): LiveProvider<T> {
  return { name, kind: 'live', build, whileWatched: options.whileWatched ?? true };
}

export type Family<A, P> = (argument: A) => P;

/**
 * One provider for each argument. Equal arguments give the same provider.
 *
 *     const caseDetailProvider = family((id: string) => live('caseDetail', (ref) => …));
 */
export function family<A, P extends Provider<unknown>>(member: (argument: A) => P): Family<A, P> {
  return function members(argument: A): P {
    const provider = member(argument);
    return {
      ...provider,
      name: `${provider.name}(${keyOf(argument)})`,
      member: { family: members, argument },
    };
  };
}

export interface Override {
  readonly target: Provider<unknown> | Family<never, unknown>;
  readonly build: (ref: Ref, argument: never) => unknown;
}

/**
 * Replaces the way in which a provider, or every member of a family, is built: `new Container([override(clockProvider, () =>
 * fakeClock)])`.
 */
export function override<V>(provider: Provider<V>, build: (ref: Ref) => unknown): Override;
export function override<A, P>(members: Family<A, P>, build: (ref: Ref, argument: A) => unknown): Override;
export function override(target: Override['target'], build: Override['build']): Override {
  return { target, build };
}

function keyOf(argument: unknown): string {
  return JSON.stringify(argument, (_key, value) =>
    typeof value === 'object' && value !== null && !Array.isArray(value)
      ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)))
      : value,
  );
}
