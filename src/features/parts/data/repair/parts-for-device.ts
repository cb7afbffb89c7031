import { typedWords } from '#core/data/typed-words.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import { contains } from '#core/db/search.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { byName, everyPart, filteredBy } from '../catalogue/part-list.ts';
import { type PartSummary, readParts } from '../catalogue/part-summary.ts';

interface DeviceSearch {
  readonly search: string;
  /** If empty, all parts fit. */
  readonly brand: string;
  readonly model: string;
  /** The parts made for its model, or those that fit any. */
  readonly are: 'fitting' | 'universal';
  readonly limit: number;
}

/** Parts for a device. Those that are named like it come first: an import may not have told which models they fit. */
export const partsForDeviceProvider = shopQueryBy('partsForDevice', nothing, listPartsForDevice);

export async function listPartsForDevice(
  read: Reader,
  viewer: Viewer,
  { search, brand, model, are, limit }: DeviceSearch,
): Promise<Portion<PartSummary>> {
  if (!brand && are === 'universal') return nothing;
  const fits = {
    fitting: brand && sql`EXISTS (SELECT 1 FROM json_each(${models}) m WHERE ${meantFor(brand, model)})`,
    universal: sql`json_array_length(${models}) = 0`,
  };
  const all = sql`SELECT p.id FROM ${parts} p WHERE ${every(filteredBy(viewer, { ...everyPart, search }), fits[are])}`;
  const by = sql`${namedLike(`${brand} ${model}`)} DESC, ${byName}`;
  return readPortion(read, { all, by, limit }, (first) => readParts(read, viewer, first));
}

/** How much of a device's name stands in that of the part. Its number says most: A52 may be “Galaxy A52” or “Samsung A52”. */
function namedLike(device: string): Sql {
  return typedWords(device).reduce(
    (sum, word) => sql`${sum} + ${/\d/.test(word) ? 4 : 1} * (${contains(sql`p.name`, word)})`,
    // A whole number alone would order by the column of that place.
    sql`0.0`,
  );
}

const models = sql`iif(json_valid(p.compatible_models), p.compatible_models, '[]')`;

/**
 * A condition: the part is made for this model. In its list of models, `*` stands for anything, as in `Galaxy A*`. An
 * empty model fits all devices of the brand.
 */
function meantFor(brand: string, model: string): Sql {
  const named = (field: '$.brand' | '$.model') => sql`lower(trim(json_extract(m.value, ${field})))`;
  const anyModel = sql`coalesce(nullif(${named('$.model')}, ''), '*')`;
  const pattern = sql`replace(replace(${anyModel}, '[', '[[]'), '?', '[?]')`;
  return sql`${named('$.brand')} = lower(trim(${brand})) AND lower(trim(${model})) GLOB ${pattern}`;
}
