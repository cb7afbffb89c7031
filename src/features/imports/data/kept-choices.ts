import { duplicateStrategies } from '#core/codes/imports.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { memberDraftStore } from '#core/shop/draft-store.ts';
import type { ImportChoices } from './import-work.ts';

/** What somebody has matched by hand, which the server learns only when the file is checked. */
export interface KeptChoices extends ImportChoices {
  readonly jobId: string;
}

export const keptChoicesProvider = memberDraftStore('imports.choices', {
  encode: (kept: KeptChoices) => kept,
  decode: (stored: JsonObject): KeptChoices => ({
    jobId: required(stored, 'jobId', 'text'),
    mapping: required(stored, 'mapping', 'object') as ImportChoices['mapping'],
    duplicates: duplicateStrategies.read(stored.duplicates),
    updatesQuantities: required(stored, 'updatesQuantities', 'flag'),
  }),
});
