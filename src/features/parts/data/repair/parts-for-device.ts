import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { everyPart, filteredBy, listParts } from '../catalogue/part-list.ts';
import type { PartSummary } from '../catalogue/part-summary.ts';

interface DeviceSearch {
  readonly search: string;
  /** If empty, the parts are not filtered by device. */
  readonly brand: string;
  readonly model: string;
}

/** Parts for a device: those made for its model, and those that fit any. */
export interface PartsForDevice {
  readonly fitting: readonly PartSummary[];
  readonly universal: readonly PartSummary[];
}

export const partsForDeviceProvider = shopQueryBy(
  'partsForDevice',
  { fitting: [], universal: [] },
  listPartsForDevice,
);

const most = 50;

export async function listPartsForDevice(
  read: Reader,
  viewer: Viewer,
  { search, brand, model }: DeviceSearch,
): Promise<PartsForDevice> {
  const list = (condition: Sql) =>
    listParts(read, sql`${filteredBy(viewer, { ...everyPart, search })} AND ${condition}`, most, viewer);
  if (!brand) return { fitting: await list(sql`1`), universal: [] };
  return {
    fitting: await list(sql`EXISTS (SELECT 1 FROM json_each(${models}) m WHERE ${meantFor(brand, model)})`),
    universal: await list(sql`json_array_length(${models}) = 0`),
  };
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
