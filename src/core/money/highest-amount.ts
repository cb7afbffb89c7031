/** In centimes, a billion dinars: what is more is a barcode that ended up in a field for money. */
export const HIGHEST_AMOUNT = 100_000_000_000;
