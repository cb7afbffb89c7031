import { sameValue } from '../data/same-value.ts';
import { dataOf, startLive } from './live-source.ts';
import type { Live, LiveProvider, Override, Provider, Ref, StateProvider, Stream } from './provider.ts';

/** How long a provider stays without watchers, so that the next page can still use it. */
const LINGER_MS = 500;

interface Node {
  readonly provider: Provider<unknown>;
  value: unknown;
  failure?: { error: unknown };
  /** `maybe`: a dependency may have changed. This is only checked when the value is needed. */
  freshness: 'fresh' | 'maybe' | 'stale';
  /** Increases when the value changes. Dependents compare it to find out whether they are outdated. */
  version: number;
  readonly dependencies: Map<Node, number>;
  readonly dependents: Set<Node>;
  readonly watchers: Map<() => void, Watching>;
  release: (() => unknown)[];
  linger?: ReturnType<typeof setTimeout>;
  /** Only for a `load`: its own copies of the live values that it depends on. */
  readonly readAnew?: Map<string, Node>;
}

interface Watching {
  /** The watcher belongs to a page that nobody sees at the moment. */
  readonly isHidden?: () => boolean;
}

/**
 * Holds the app's services and state. Each is built when it is first needed.
 *
 *     const container = new Container([override(clockProvider, () => fakeClock)]);
 *     container.read(syncWriterProvider);
 *     container.set(searchProvider, 'écran');
 *     const stop = container.listen(openCasesProvider, (cases) => …);
 */
export class Container {
  readonly #nodes = new Map<string, Node>();
  readonly #overrides: Map<Override['target'], Override['build']>;
  readonly #noteFailure: (error: unknown) => void;
  #disposed = false;

  /** `noteFailure` is told why a live value failed, as screens only say that it did. */
  constructor(overrides: readonly Override[] = [], noteFailure: (error: unknown) => void = () => {}) {
    this.#overrides = new Map(overrides.map(({ target, build }) => [target, build]));
    this.#noteFailure = noteFailure;
  }

  read<V>(provider: Provider<V>): V {
    return this.#value(this.#node(provider)) as V;
  }

  set<V>(provider: StateProvider<V>, next: V | ((current: V) => V)): void {
    const node = this.#node(provider);
    const current = this.#value(node) as V;
    this.#publish(node, typeof next === 'function' ? (next as (current: V) => V)(current) : next);
  }

  /**
   * Calls `changed` after each change, but not with the present value. Keeps the provider alive until the returned function is
   * called.
   */
  listen<V>(provider: Provider<V>, changed: (value: V) => void): () => void {
    return this.subscribe(provider, () => {
      const node = this.#node(provider);
      if (!node.failure) changed(node.value as V);
    });
  }

  /** Like `listen`, but without the value, and also after failures. */
  subscribe(provider: Provider<unknown>, changed: () => void, watching?: Watching): () => void {
    return this.#subscribe(this.#node(provider), changed, watching);
  }

  #subscribe(node: Node, changed: () => void, watching: Watching = {}): () => void {
    clearTimeout(node.linger);
    this.#refresh(node);
    let seen = node.version;
    const watcher = () => {
      // Another watcher, called before this one, may have removed it.
      if (!node.watchers.has(watcher)) return;
      this.#refresh(node);
      if (node.version === seen) return;
      seen = node.version;
      changed();
    };
    node.watchers.set(watcher, watching);
    return () => {
      node.watchers.delete(watcher);
      this.#dropIfUnused(node);
    };
  }

  /**
   * The present data of a live provider, for working with them rather than showing them. They are read again, as what screens
   * show can be a moment old. Rejects if they cannot be read.
   */
  load<T>(provider: LiveProvider<T>): Promise<T> {
    const node = nodeOf(provider, new Map());
    return new Promise((resolve, reject) => {
      const settle = () => {
        const live = this.#value(node) as Live<T>;
        if (live.status === 'loading') return;
        stop();
        this.#discard(node);
        if (live.status === 'data') resolve(live.data);
        else reject(live.error);
      };
      const stop = this.#subscribe(node, settle);
      settle();
    });
  }

  /**
   * Builds the provider again, together with the live values that it depends on: at once if it is watched, otherwise when it
   * is next needed.
   */
  refresh(provider: Provider<unknown>): void {
    const node = this.#nodes.get(provider.name);
    if (!node) return;
    // Collected beforehand: refreshing them can rebuild this provider, which changes the list.
    for (const dependency of new Set(liveValuesOf(node))) this.refresh(dependency.provider);
    node.freshness = 'stale';
    this.#notify(node);
  }

  async dispose(): Promise<void> {
    // What is still at work when its turn comes, such as a sync, may ask for others until then.
    for (let last = this.#lastBuilt(); last; last = this.#lastBuilt()) {
      await this.#release(last);
      this.#nodes.delete(last.provider.name);
    }
    this.#disposed = true;
  }

  #lastBuilt(): Node | undefined {
    return [...this.#nodes.values()].at(-1);
  }

  #node(provider: Provider<unknown>): Node {
    const known = this.#nodes.get(provider.name);
    if (known) {
      // A family creates a new object for each call, so its members are recognised by name.
      const same = known.provider === provider || (provider.member && known.provider.member);
      if (same || import.meta.hot) return known;
      throw new Error(`Two providers are named ${provider.name}`);
    }
    if (this.#disposed) throw new Error(`${provider.name} was asked of a container that is disposed`);
    const node = nodeOf(provider);
    this.#nodes.set(provider.name, node);
    this.#dropIfUnused(node);
    return node;
  }

  #value(node: Node): unknown {
    this.#refresh(node);
    if (node.failure) throw node.failure.error;
    return node.value;
  }

  #refresh(node: Node): void {
    if (node.freshness === 'maybe') {
      const changed = [...node.dependencies].some(([dependency, version]) => {
        this.#refresh(dependency);
        return dependency.version !== version;
      });
      node.freshness = changed ? 'stale' : 'fresh';
    }
    if (node.freshness === 'stale') this.#build(node);
  }

  #build(node: Node): void {
    for (const dependency of node.dependencies.keys()) dependency.dependents.delete(node);
    const former = [...node.dependencies.keys()];
    node.dependencies.clear();
    void this.#release(node);
    node.freshness = 'fresh';
    const { provider } = node;
    const build = this.#overrides.get(provider.member?.family ?? provider) ?? provider.build;
    const ref = this.#refOf(node);
    try {
      const built = build(ref, provider.member?.argument as never);
      this.#keep(node, provider.kind === 'live' ? this.#follow(node, built as Stream<unknown>) : built);
    } catch (error) {
      if (provider.kind === 'live') {
        this.#keep(node, { status: 'error', error, ...dataOf(node.value) });
        this.#noteFailure(error);
      } else {
        node.failure = { error };
        node.version++;
      }
    }
    for (const dependency of former) this.#dropIfUnused(dependency);
  }

  #follow(node: Node, source: Stream<unknown> | Promise<unknown>): Live<unknown> {
    const { first, stop } = startLive(source, dataOf(node.value), {
      changed: (live) => this.#publish(node, live),
      noteFailure: this.#noteFailure,
      isHidden: () => isHidden(node),
    });
    node.release.push(stop);
    return first;
  }

  #dependencyOf({ readAnew }: Node, provider: Provider<unknown>): Node {
    if (!readAnew || provider.kind !== 'live' || !provider.whileWatched) return this.#node(provider);
    const node = readAnew.get(provider.name) ?? nodeOf(provider, readAnew);
    readAnew.set(provider.name, node);
    return node;
  }

  #refOf(node: Node): Ref {
    return {
      watch: (provider) => {
        const dependency = this.#dependencyOf(node, provider);
        clearTimeout(dependency.linger);
        dependency.dependents.add(node);
        this.#refresh(dependency);
        node.dependencies.set(dependency, dependency.version);
        return this.#value(dependency) as never;
      },
      read: (provider) => this.read(provider),
      listen: (provider, changed) => void node.release.push(this.listen(provider, changed)),
      set: (provider, next) => this.set(provider, next),
      onDispose: (release) => void node.release.push(release),
    };
  }

  #publish(node: Node, value: unknown): void {
    const version = node.version;
    this.#keep(node, value);
    if (node.version !== version) this.#notify(node);
  }

  #keep(node: Node, value: unknown): void {
    const known = node.version > 0 && !node.failure;
    if (known && sameValue(node.value, value)) return;
    delete node.failure;
    node.value = value;
    node.version++;
  }

  #notify(node: Node): void {
    const watchers = new Set(node.watchers.keys());
    const mark = (changed: Node) => {
      for (const dependent of changed.dependents) {
        for (const watcher of dependent.watchers.keys()) watchers.add(watcher);
        if (dependent.freshness !== 'fresh') continue;
        dependent.freshness = 'maybe';
        mark(dependent);
      }
    };
    mark(node);
    for (const watcher of watchers) watcher();
  }

  #dropIfUnused(node: Node): void {
    clearTimeout(node.linger);
    if (isUnused(node)) node.linger = setTimeout(() => this.#drop(node), LINGER_MS);
  }

  #drop(node: Node): void {
    if (!isUnused(node)) return;
    if (this.#nodes.get(node.provider.name) === node) this.#nodes.delete(node.provider.name);
    this.#discard(node);
  }

  /** Also drops dependencies that nothing else uses, as a refresh could no longer reach them. */
  #discard(node: Node): void {
    void this.#release(node);
    for (const dependency of node.dependencies.keys()) {
      dependency.dependents.delete(node);
      this.#drop(dependency);
    }
  }

  async #release(node: Node): Promise<void> {
    clearTimeout(node.linger);
    const release = node.release.reverse();
    node.release = [];
    await Promise.all(release.map((step) => step()));
  }
}

function nodeOf(provider: Provider<unknown>, readAnew?: Map<string, Node>): Node {
  return {
    provider,
    ...(readAnew && { readAnew }),
    value: undefined,
    freshness: 'stale',
    version: 0,
    dependencies: new Map(),
    dependents: new Set(),
    watchers: new Map(),
    release: [],
  };
}

function isUnused({ provider, watchers, dependents }: Node): boolean {
  return provider.whileWatched && watchers.size === 0 && dependents.size === 0;
}

/** A service that stays without watchers may be in use all the same. */
function isHidden({ provider, watchers, dependents }: Node): boolean {
  return (
    provider.whileWatched &&
    [...watchers.values()].every((watcher) => watcher.isHidden?.()) &&
    [...dependents].every(isHidden)
  );
}

/** The live values that a provider depends on, also by way of a service that only passes them on, such as a `liveBy`. */
function liveValuesOf({ dependencies }: Node): Node[] {
  return [...dependencies.keys()].flatMap((dependency) => {
    const { kind, whileWatched } = dependency.provider;
    if (kind === 'live') return [dependency];
    return kind === 'service' && whileWatched ? liveValuesOf(dependency) : [];
  });
}
