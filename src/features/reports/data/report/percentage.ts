/** What part of a whole something is, in basis points, to a tenth of a percent; `null` where there is no whole. */
export function percentageOf(part: number, whole: number): number | null {
  if (whole === 0) return null;
  const tenths = (1000 * part) / whole;
  return Math.sign(tenths) * Math.round(Math.abs(tenths)) * 10;
}
