/** A repair's number as people read it. Each time that the repair comes back adds to it: `ATL-000123-R2`. */
export function shownReference(reference: string, cycle: number): string {
  return cycle < 2 ? reference : `${reference}-R${cycle - 1}`;
}
