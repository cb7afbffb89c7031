// The largest values that forms, files and the server accept. More is probably a barcode that was scanned into the wrong
// field.

/** In centimes, a billion dinars. */
export const HIGHEST_AMOUNT = 100_000_000_000;

/** The number of pieces of one part in one entry. */
export const MOST_PIECES = 1_000_000;
