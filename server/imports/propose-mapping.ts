import { type ImportType, importFields } from '#core/codes/imports.ts';
import type { Text } from '#core/l10n/text.ts';
import { columnNames } from './column-names.ts';
import { sameName } from './values/same-name.ts';

/**
 * Guesses the field of each column by its name. Each field takes one column. The columns that somebody chose last time
 * come first, as corrected files have the same ones.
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
  // Also matches longer names: "Téléphone du client (mobile)" is still a phone number.
  propose((column, { name }) => name.length > 2 && column.startsWith(`${name} `));
  return Object.fromEntries([...mapping].sort(([a], [b]) => header.indexOf(a) - header.indexOf(b)));
}
