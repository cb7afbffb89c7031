/**
 * Runs work one after another, however much is requested at once.
 *
 *     const inTurn = oneByOne();
 *     await inTurn(async () => write(change(await read())));
 */
export function oneByOne(): <T>(work: () => Promise<T>) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const done = last.then(work);
    last = done.catch(() => {});
    return done;
  };
}
