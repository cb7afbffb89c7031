import { type ImportType, importFields } from '#core/codes/imports.ts';
import type { Text } from '#core/l10n/text.ts';
import { columnNames } from './column-names.ts';
import { sameName } from './values/same-name.ts';

/**
 * The fields that columns seem to be, by the names of the columns. Each field has one column at most. What somebody matched
 * by hand the last time stands first: rows that were refused come back under the same names.
 */
export function proposeMapping(
  header: readonly string[],
  fields: readonly string[],
  type: ImportType,
  lastMapping: Readonly<Record<string, string>> = {},
): Record<string, string> {
  const labels = importFields[type].labels as Readonly<Record<string, Text>>;
  const others: Readonly<Record<string, string | undefined>> = columnNames[type];
  const known = fields.flatMap((field) =>
    [field, ...Object.values(labels[field]!), ...(others[field]?.split(', ') ?? [])].map((name, index) => ({
      field,
      name: sameName(name),
      isLabel: index < 4,
    })),
  );
  const mapping = new Map(
    Object.entries(lastMapping).filter(
      ([column, field]) => header.includes(column) && fields.includes(field),
    ),
  );
  const propose = (isMeant: (column: string, name: (typeof known)[number]) => boolean) => {
    for (const column of header) {
      if (mapping.has(column)) continue;
      const taken = new Set(mapping.values());
      const meant = known.find((name) => !taken.has(name.field) && isMeant(sameName(column), name));
      if (meant) mapping.set(column, meant.field);
    }
  };
  propose((column, { name, isLabel }) => isLabel && column === name);
  propose((column, { name }) => column === name);
  // "Téléphone du client (mobile)" is a phone number all the same.
  propose((column, { name }) => name.length > 2 && column.startsWith(`${name} `));
  return Object.fromEntries([...mapping].sort(([a], [b]) => header.indexOf(a) - header.indexOf(b)));
}
