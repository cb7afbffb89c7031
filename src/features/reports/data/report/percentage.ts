/** A part of a whole in basis points, rounded to a tenth of a percent. Null if the whole is 0. */
export function percentageOf(part: number, whole: number): number | null {
  if (whole === 0) return null;
  const tenths = (1000 * part) / whole;
  return Math.sign(tenths) * Math.round(Math.abs(tenths)) * 10;
}
