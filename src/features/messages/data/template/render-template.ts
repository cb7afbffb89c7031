import { type Placeholder, placeholderNamed } from './placeholders.ts';

export type MessageValues = Readonly<Partial<Record<Placeholder, string>>>;

const placeholder = /\{([A-Za-z_]+)\}/g;
const optionalPart = /\[\[(.*?)\]\]/gs;

/**
 * Fills in a template. A part in double brackets is left out if one of its values is missing.
 *
 *     renderTemplate('Réf {ref}.[[ Tél : {shop_phone}]]', { ref: 'ATL-000123' }) // 'Réf ATL-000123.'
 */
export function renderTemplate(template: string, values: MessageValues): string {
  const valueFor = (written: string) => {
    const name = placeholderNamed(written);
    return name && (values[name] ?? '');
  };
  return template
    .replace(optionalPart, (_, part: string) =>
      [...part.matchAll(placeholder)].every(([, written = '']) => valueFor(written)?.trim()) ? part : '',
    )
    .replace(placeholder, (whole, written: string) => valueFor(written) ?? whole)
    .replace(/ {2,}/g, ' ')
    .trim();
}

export function isNamedIn(template: string, name: Placeholder): boolean {
  return [...template.matchAll(placeholder)].some(([, written = '']) => placeholderNamed(written) === name);
}
