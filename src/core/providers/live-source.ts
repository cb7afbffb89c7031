import type { Live, Stream } from './provider.ts';

interface Use {
  /** Called with each state after the first one. */
  readonly changed: (live: Live<unknown>) => void;
  readonly noteFailure: (error: unknown) => void;
  readonly isHidden: () => boolean;
}

/** Starts the source of a live value, which keeps its `last` data until new ones arrive. */
export function startLive(
  source: Stream<unknown> | Promise<unknown>,
  last: { data?: unknown },
  { changed, noteFailure, isHidden }: Use,
): { first: Live<unknown>; stop: () => void } {
  let live: Live<unknown> = { status: 'loading', ...last };
  let isStarting = true;
  let isStopped = false;
  const arrive = (next: Live<unknown>) => {
    if (isStopped) return;
    if (next.status === 'error') noteFailure(next.error);
    live = next;
    if (!isStarting) changed(next);
  };
  const emit = (value: unknown) => arrive({ status: 'data', data: value });
  const fail = (error: unknown) => arrive({ status: 'error', error, ...dataOf(live) });
  const end = source instanceof Promise ? void source.then(emit, fail) : source(emit, fail, isHidden);
  // What arrived during the start is the first state already.
  isStarting = false;
  return {
    first: live,
    stop() {
      isStopped = true;
      end?.();
    },
  };
}

export function dataOf(live: unknown): { data?: unknown } {
  const last = live as Live<unknown> | undefined;
  return last && 'data' in last ? { data: last.data } : {};
}
