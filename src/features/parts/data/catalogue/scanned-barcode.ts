/**
 * The forms in which a barcode may be stored: people type it in groups, and cameras read an American product with a 0 before
 * the 12 digits that other scanners read.
 */
export function formsOfBarcode(code: string): string[] {
  if (!/^\d[\d\s-]+$/.test(code)) return [code];
  const digits = code.replace(/\D/g, '');
  return [code, digits, digits.length === 12 ? `0${digits}` : digits.replace(/^0(?=\d{12}$)/, '')];
}
