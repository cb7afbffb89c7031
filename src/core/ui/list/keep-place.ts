/**
 * The row that takes the place of the one at `index` after the rows changed: the same one, or the nearest that is still
 * there. None when most rows are gone: that is another list, which starts at its top.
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
