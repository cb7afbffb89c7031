import { isJsonObject, readList } from '#core/data/json.ts';

/** A device that a part fits. Without a model, all of the brand. */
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
