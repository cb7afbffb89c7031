/**
 * Calculates `a × b ÷ divisor` as a whole number, with halves rounded away from zero. Use it to multiply centimes: the product
 * of two amounts can be too large for a number.
 *
 *     mulDiv(subtotal, discountPercentBp, 10_000)
 */
export function mulDiv(a: number, b: number, divisor: number): number {
  return divideRounded(BigInt(a) * BigInt(b), BigInt(divisor));
}

/** Divides and rounds, with halves away from zero, for values that are too large for a number. */
export function divideRounded(value: bigint, divisor: bigint): number {
  const doubled = 2n * magnitude(value) + magnitude(divisor);
  const rounded = doubled / (2n * magnitude(divisor));
  return Number(value < 0n === divisor < 0n ? rounded : -rounded);
}

function magnitude(value: bigint): bigint {
  return value < 0n ? -value : value;
}
