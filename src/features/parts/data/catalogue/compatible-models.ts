import { isJsonObject, readList } from '#core/data/json.ts';
import { sameValue } from '#core/data/same-value.ts';

/** A model that a part fits. With an empty model, it fits all devices of the brand. */
export interface CompatibleModel {
  readonly brand: string;
  readonly model: string;
}

export function readCompatibleModels(stored: string | null): CompatibleModel[] {
  return readList(stored, (value) => {
    if (!isJsonObject(value) || typeof value.brand !== 'string') return undefined;
    return { brand: value.brand, model: typeof value.model === 'string' ? value.model : '' };
  });
}

export function compatibleModelLabel({ brand, model }: CompatibleModel): string {
  return model ? `${brand} ${model}` : brand;
}

const mostModels = 50;

/** Splits `Apple iPhone 13 Pro` into brand and model. Undefined if one of them is too long. */
function parseCompatibleModel(text: string): CompatibleModel | undefined {
  const [brand = '', ...words] = text.trim().split(/\s+/);
  const model = words.join(' ');
  return brand && brand.length <= 60 && model.length <= 80 ? { brand, model } : undefined;
}

/** Adds a typed model to the list. Undefined if it is not valid or the list is full. */
export function withTypedModel(
  models: readonly CompatibleModel[],
  typed: string,
): readonly CompatibleModel[] | undefined {
  if (!typed.trim()) return models;
  const model = parseCompatibleModel(typed);
  if (!model || models.length >= mostModels) return undefined;
  return models.some((other) => sameValue(other, model)) ? models : [...models, model];
}
