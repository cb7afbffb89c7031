import { onTestFinished, vi } from 'vitest';

/** Lets the app wait for less time than it thinks, until the returned function is called. */
export function hurry(times = 100): () => void {
  const wait = globalThis.setTimeout;
  const sooner = (work: () => void, time = 0, ...given: []) => wait(work, time / times, ...given);
  const spy = vi.spyOn(globalThis, 'setTimeout').mockImplementation(sooner as typeof setTimeout);
  const relax = () => spy.mockRestore();
  onTestFinished(relax);
  return relax;
}
