/**
 * `a × b ÷ divisor` as a whole number, halves away from zero. The product of two amounts is too large for a number,
 * so this is how centimes are multiplied.
 *
 *     mulDiv(subtotal, discountPercentBp, 10_000)
 */
export function mulDiv(a: number, b: number, divisor: number): number {
  const product = BigInt(a) * BigInt(b);
  const by = BigInt(divisor);
  const doubled = 2n * magnitude(product) + magnitude(by);
  const rounded = doubled / (2n * magnitude(by));
  return Number(product < 0n === by < 0n ? rounded : -rounded);
}

function magnitude(value: bigint): bigint {
  return value < 0n ? -value : value;
}
