import type { Container } from './container.ts';
import type { LiveProvider } from './provider.ts';

/** Whoever waits longer wonders whether they have touched it. */
const LONGEST_MS = 100;

/**
 * Waits until live data are there, or for a moment. What shows them after that is drawn once. Undefined if there is nothing to
 * wait for.
 *
 *     await untilRead(container, [partDetailProvider(id)]);
 */
export function untilRead(
  container: Container,
  providers: readonly LiveProvider<unknown>[],
): Promise<void> | undefined {
  if (areRead(container, providers)) return undefined;
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      for (const stop of stops) stop();
      resolve();
    };
    const stops = providers.map((provider) =>
      container.subscribe(provider, () => areRead(container, providers) && end()),
    );
    const timer = setTimeout(end, LONGEST_MS);
  });
}

/** Whether there is something to show of each, if only that it failed. */
export function areRead(container: Container, providers: readonly LiveProvider<unknown>[]): boolean {
  return providers.every((provider) => container.read(provider).status !== 'loading');
}
