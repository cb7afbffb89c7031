interface Outcome<Output> {
  readonly output?: Output;
  readonly error?: string;
}

/**
 * Runs one job in a worker of its own, so that the page stays responsive.
 *
 *     runInWorker(new Worker(new URL('./argon2-worker.ts', import.meta.url), { type: 'module' }), input)
 */
export function runInWorker<Output>(worker: Worker, input: unknown): Promise<Output> {
  const { ask, end } = openWorker(worker);
  return ask<Output>(input).finally(end);
}

/** A worker for several jobs, which run one after another and can keep data in between. */
export function openWorker(worker: Worker) {
  return {
    ask: <Output>(input: unknown) =>
      new Promise<Output>((resolve, reject) => {
        worker.onmessage = ({ data }: MessageEvent<Outcome<Output>>) => {
          if (data.error === undefined) resolve(data.output as Output);
          else reject(new Error(data.error));
        };
        worker.onerror = () => reject(new Error('The worker could not run'));
        worker.postMessage(input);
      }),
    end: () => worker.terminate(),
  };
}

/** Call it in the worker's file: `doJobs(argon2)`. */
export function doJobs<Input, Output>(work: (input: Input) => Promise<Output>): void {
  addEventListener('message', ({ data }: MessageEvent<Input>) => {
    work(data).then(
      (output) => postMessage({ output }),
      (error) => postMessage({ error: String(error) }),
    );
  });
}
