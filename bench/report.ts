import { inTime } from './in-time.ts';

type Unit = 'ms' | 's' | 'times' | 'kB' | 'MB';

/** Most measurements repeat what takes milliseconds, and prepare something in between. */
const PATIENCE_S = 300;

/**
 * Runs a measurement and prints the result beside its aim. If it fails or takes ten times its aim, the next one runs, and the
 * whole run ends with an error.
 */
export async function measure(
  what: string,
  aim: readonly [number, Unit],
  work: () => Promise<number>,
): Promise<void> {
  const [most, unit] = aim;
  const patience = unit === 's' ? most * 10 : PATIENCE_S;
  try {
    const value = await inTime(work(), patience * 1000, `It had not ended after ${patience} s`);
    const figure = `${value.toFixed(value < 10 ? 2 : 0)} ${unit}`.padStart(12);
    console.log(`${value <= most ? ' ' : '!'} ${what.padEnd(64)}${figure}   (aim: ${most} ${unit})`);
    if (!(value < most * 10)) process.exitCode = 1;
  } catch (error) {
    reportFailure(what, error);
  }
}

export function reportFailure(what: string, error: unknown): void {
  const [reason] = String(error).split('\n');
  console.log(`! ${what.padEnd(64)}      failed   ${reason}`);
  process.exitCode = 1;
}

export async function timed(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}

/** Measures something several times, and returns the median. */
export async function medianOf(times: number, work: (turn: number) => Promise<number>): Promise<number> {
  const values: number[] = [];
  for (let turn = 0; turn < times; turn++) values.push(await work(turn));
  return median(values);
}
