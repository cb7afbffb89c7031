/** Passes on what comes of some work, or fails with these words if it takes longer. */
export async function inTime<T>(work: Promise<T>, ms: number, tooLate: string): Promise<T> {
  let giveUp: ReturnType<typeof setTimeout> | undefined;
  const tooLong = new Promise<never>((_, reject) => {
    giveUp = setTimeout(() => reject(new Error(tooLate)), ms);
  });
  return Promise.race([work, tooLong]).finally(() => clearTimeout(giveUp));
}
