/** Prints a measurement beside its aim, so that a slow one stands out. */
export function report(what: string, value: number, unit: 'ms' | 's' | 'times' | 'kB', aim: number): void {
  const mark = value <= aim ? ' ' : '!';
  const figure = `${value.toFixed(value < 10 ? 2 : 0)} ${unit}`.padStart(12);
  console.log(`${mark} ${what.padEnd(64)}${figure}   (aim: ${aim} ${unit})`);
}

export async function timed(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
