import { duplicateStrategies } from '#core/codes/imports.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { family } from '#core/providers/index.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import type { ImportChoices } from './import-work.ts';

const keptChoices = {
  encode: (choices: ImportChoices) => choices,
  decode: (stored: JsonObject): ImportChoices => ({
    mapping: required(stored, 'mapping', 'object') as ImportChoices['mapping'],
    duplicates: duplicateStrategies.read(stored.duplicates),
    updatesQuantities: required(stored, 'updatesQuantities', 'flag'),
  }),
};

/** The choices for an import, stored on this device. The server only gets them when the file is checked. */
export const keptChoicesProvider = family((jobId: string) =>
  memberDraftStore('imports.choices', keptChoices, jobId),
);
