import type { ImportRowError } from '#core/codes/imports.ts';
import type { Codes } from '#core/data/codes.ts';
import type { ImportRow, RowErrors } from '../types/import-kind.ts';
import { readAmount, readCount } from './read-values.ts';
import { sameName } from './same-name.ts';

/**
 * Reads the cells of a row, and collects their errors.
 *
 *     const row = new RowReader(cells, ['name']);
 *     const customer = { name: row.text('name', 2, 120), phone: row.read('phone', readPhone, 'phone') };
 *     if (row.isWrong) return { outcome: 'refused', errors: row.errors };
 */
export class RowReader<Field extends string> {
  readonly #values: ImportRow['values'];
  readonly #decimalMark: ImportRow['decimalMark'];
  readonly #errors: Record<string, ImportRowError[]> = {};

  constructor({ values, decimalMark }: ImportRow, required: readonly Field[]) {
    this.#values = values;
    this.#decimalMark = decimalMark;
    for (const field of required) if (!values[field]) this.refuse(field, 'required');
  }

  get isWrong(): boolean {
    return Object.keys(this.#errors).length > 0;
  }

  get errors(): RowErrors {
    return this.#errors;
  }

  refuse(field: Field, error: ImportRowError): void {
    this.#errors[field] = [...(this.#errors[field] ?? []), error];
  }

  /** Null if the cell is empty or makes no sense. */
  read<T>(field: Field, reader: (text: string) => T | undefined, error: ImportRowError): T | null {
    const text = this.#values[field];
    if (!text) return null;
    const value = reader(text);
    if (value === undefined) this.refuse(field, error);
    return value ?? null;
  }

  /** In centimes. */
  amount(field: Field): number | null {
    return this.read(field, (text) => readAmount(text, this.#decimalMark), 'money');
  }

  /** A number of pieces. */
  count(field: Field, least = 0): number | null {
    const count = this.read(field, (text) => readCount(text, this.#decimalMark), 'integer');
    if (count !== null && count < least) this.refuse(field, 'integer');
    return count;
  }

  /** Line breaks become spaces. */
  text(field: Field, least: number, most: number): string | null {
    return this.#inLength(field, this.#values[field]?.replace(/\s+/g, ' '), least, most);
  }

  /** Reads a code such as a serial number. Refuses codes that a spreadsheet has shortened as numbers: `3,51E+14`. */
  mark(field: Field, least: number, most: number): string | null {
    if (/^\d([.,]\d+)?e\+\d+$/i.test(this.#values[field] ?? '')) this.refuse(field, 'format');
    return this.text(field, least, most);
  }

  lines(field: Field, least: number, most: number): string | null {
    return this.#inLength(field, this.#values[field], least, most);
  }

  #inLength(field: Field, text: string | undefined, least: number, most: number): string | null {
    if (!text) return null;
    if (text.length < least) this.refuse(field, 'min');
    if (text.length > most) this.refuse(field, 'max');
    return text;
  }

  /** Reads an entry of a fixed list, by its code or by its name in any language. */
  code<Code extends string>(
    field: Field,
    codes: Codes<Code, unknown>,
    otherNames?: Readonly<Partial<Record<Code, readonly string[]>>>,
  ): Code | null {
    return this.read(field, (text) => codeNamed(text, codes, otherNames), 'in');
  }
}

export function codeNamed<Code extends string>(
  text: string,
  { all, labels }: Codes<Code, unknown>,
  otherNames?: Readonly<Partial<Record<Code, readonly string[]>>>,
): Code | undefined {
  const name = sameName(text);
  return all.find((code) =>
    [code, ...Object.values(labels[code]), ...(otherNames?.[code] ?? [])].some(
      (known) => sameName(known) === name,
    ),
  );
}
