import { textLimits } from '#core/data/text-limits.ts';
import { type Text, text } from '#core/l10n/text.ts';

// What is wrong with the texts of a part, by the same rules as on the server.

const nameTooShort = text(
  "Saisissez un nom d'au moins 2 caractères.",
  'Enter a name of at least 2 characters.',
  'أدخل اسمًا من حرفين على الأقل.',
);
const wrongSku = text(
  "Jusqu'à 40 lettres, chiffres, « . », « _ » ou « - ».",
  'Up to 40 letters, digits, “.”, “_” or “-”.',
  'حتى 40 حرفًا أو رقمًا أو «.» أو «_» أو «-».',
);
const wrongBarcode = text(
  'Saisissez de 4 à 48 caractères.',
  'Enter 4 to 48 characters.',
  'أدخل من 4 إلى 48 حرفًا.',
);

export function partNameProblem(name: string): Text | undefined {
  return name.trim().length < 2 ? nameTooShort : undefined;
}

/** A new part may have none: then the server makes one up. */
export function skuProblem(sku: string, isNew: boolean): Text | undefined {
  const written = sku.trim();
  if (!written && isNew) return undefined;
  return /^[A-Za-z0-9._-]{1,40}$/.test(written) ? undefined : wrongSku;
}

export function barcodeProblem(barcode: string): Text | undefined {
  const { length } = barcode.trim();
  return length > 0 && (length < 4 || length > textLimits.part.barcode) ? wrongBarcode : undefined;
}
