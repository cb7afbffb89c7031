/**
 * The position, after the rows have changed, of the row that was at `index`, or of the nearest one that is still there.
 * Undefined if most rows are gone: that is a different list, which starts at its top.
 */
export function keepPlace(
  before: readonly string[],
  index: number,
  after: readonly string[],
): number | undefined {
  const places = new Map(after.map((id, place) => [id, place]));
  const remaining = before.filter((id) => places.has(id)).length;
  if (remaining * 2 < before.length) return undefined;
  const following = before.slice(index);
  const preceding = before.slice(0, index).reverse();
  const survivor = [...following, ...preceding].find((id) => places.has(id));
  return survivor === undefined ? undefined : places.get(survivor);
}
