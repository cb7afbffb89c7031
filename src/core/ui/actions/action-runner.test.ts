/*
 * Drives an `ActionRunner` by hand, without React, to check what it reports and when it passes
 * results on. Each test starts work, settles it through `runs` at a moment of its choice, and then
 * looks at the calls that the mocks received. A run must be settled before it is awaited, or the
 * test would hang.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { ActionRunner } from './action-runner.ts';

function start() {
  const changed = vi.fn();
  const done = vi.fn();
  const runs: { resolve: (payment: string) => void; reject: (error: Error) => void }[] = [];
  const runner = new ActionRunner<[], string>(changed);
  // Each start of the work leaves its `resolve` and `reject` in `runs`, so the length of `runs` is
  // also the number of starts.
  runner.follow(() => new Promise((resolve, reject) => runs.push({ resolve, reject })), done);
  runner.show();
  return { runner, changed, done, runs };
}

describe('an action', () => {
  it('records one payment however often the button is pressed', async () => {
    const { runner, changed, done, runs } = start();
    const first = runner.run();
    // This one can be awaited at once: `run` returns early while the first is at work.
    await runner.run();
    expect(runs).toHaveLength(1);
    runs[0]?.resolve('PAY-1');
    await first;
    expect(done.mock.calls).toEqual([['PAY-1']]);
    // The work ended before the 200 ms were over, so the timer was cleared and no spinner was
    // announced.
    expect(changed).not.toHaveBeenCalledWith({ busy: true });
  });

  it('says that it is busy once that can be noticed', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { runner, changed, runs } = start();
    const run = runner.run();
    expect(runner.isRunning()).toBe(true);
    // Well past the 200 ms after which work counts as noticed.
    vi.advanceTimersByTime(1000);
    expect(changed).toHaveBeenLastCalledWith({ busy: true });
    runs[0]?.resolve('PAY-1');
    await run;
    expect(runner.isRunning()).toBe(false);
    expect(changed).toHaveBeenLastCalledWith({ busy: false });
  });

  it('shows its failure until the next try', async () => {
    const { runner, changed, done, runs } = start();
    const error = new Error('offline');
    const first = runner.run();
    runs[0]?.reject(error);
    await first;
    expect(changed).toHaveBeenLastCalledWith({ busy: false, error });
    expect(done).not.toHaveBeenCalled();
    // Not awaited, as nobody settles this run. The old error is cleared before the work begins, so
    // the call can be checked immediately.
    void runner.run();
    expect(changed).toHaveBeenLastCalledWith({ busy: false });
  });

  it('tells a failure that nobody sees where its dialog was', async () => {
    const { runner, runs } = start();
    const unseen = vi.fn();
    // Replaces the work and the callbacks of `start`, but still adds to the same `runs`.
    runner.follow(
      () => new Promise((_, reject) => runs.push({ resolve: () => {}, reject })),
      undefined,
      unseen,
    );
    const error = new Error('the printer is off');
    const seen = runner.run();
    runs[0]?.reject(error);
    await seen;
    expect(unseen).not.toHaveBeenCalled();
    const closed = runner.run();
    // Whether the screen is open counts when the work fails, not when it began.
    runner.hide();
    runs[1]?.reject(error);
    await closed;
    expect(unseen.mock.calls).toEqual([[error]]);
  });

  it('waits for a hidden page to come back before it goes on', async () => {
    const { runner, done, runs } = start();
    const run = runner.run();
    runner.hide();
    runs[0]?.resolve('PAY-1');
    await run;
    // The result is kept in the runner until `show` is called.
    expect(done).not.toHaveBeenCalled();
    runner.show();
    // Showing it a second time must not deliver the payment again, as handing over empties the
    // list.
    runner.hide();
    runner.show();
    expect(done.mock.calls).toEqual([['PAY-1']]);
  });
});
