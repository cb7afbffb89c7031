/**
 * `a × b ÷ divisor` as a whole number, halves away from zero. The product of two amounts is too large for a number,
 * so this is how centimes are multiplied.
 *
 *     mulDiv(subtotal, discountPercentBp, 10_000)
 */
export function mulDiv(a: number, b: number, divisor: number): number {
  return divideRounded(BigInt(a) * BigInt(b), BigInt(divisor));
}

/** Divides and rounds half away from zero, for values too large for a number. */
export function divideRounded(value: bigint, divisor: bigint): number {
  const doubled = 2n * magnitude(value) + magnitude(divisor);
  const rounded = doubled / (2n * magnitude(divisor));
  return Number(value < 0n === divisor < 0n ? rounded : -rounded);
}

function magnitude(value: bigint): bigint {
  return value < 0n ? -value : value;
}
