/** Subscribes to a source of values; what it returns ends the subscription. */
export type Stream<T> = (emit: (value: T) => void, fail: (error: unknown) => void) => () => void;

/** What a live provider shows: its last data stay while it reloads or after it failed. */
export type Live<T> =
  | { readonly status: 'loading'; readonly data?: T }
  | { readonly status: 'data'; readonly data: T }
  | { readonly status: 'error'; readonly error: unknown; readonly data?: T };

/** A named service, state or live value. It exists once a container is asked for it. */
export interface Provider<V> {
  readonly name: string;
  readonly kind: 'service' | 'state' | 'live';
  readonly build: (ref: Ref) => unknown;
  /** Dropped soon after its last watcher, rather than kept as long as the container. */
  readonly whileWatched: boolean;
  /** The family it is a member of, with the argument that it was asked for. */
  readonly member?: { readonly family: Family<never, unknown>; readonly argument: unknown };
  readonly valueType?: V;
}

export interface StateProvider<V> extends Provider<V> {
  readonly kind: 'state';
}

export type LiveProvider<T> = Provider<Live<T>>;

/** What a provider can do with the others while it is being built, and afterwards. */
export interface Ref {
  /** The value of another provider; this one is built again when it changes. */
  watch<V>(provider: Provider<V>): V;
  /** The value as it is now, without following it. */
  read<V>(provider: Provider<V>): V;
  /** Calls back on each change, without building this provider again. */
  listen<V>(provider: Provider<V>, changed: (value: V) => void): void;
  set<V>(provider: StateProvider<V>, next: V | ((current: V) => V)): void;
  /** Runs when this provider is dropped or built again. */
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
 * A value that arrives later and goes on changing; watchers get a `Live<T>`. Dropped with its last watcher
 * unless `whileWatched` is false.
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
 * One provider for each argument; equal arguments give the same member.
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

/** Another way to build a provider, or all members of a family: `new Container([override(clockProvider, () => fakeClock)])`. */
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
