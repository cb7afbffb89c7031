// What forms, files and the server take. More than that is a barcode that ended up in a field for a number.

/** In centimes, a billion dinars. */
export const HIGHEST_AMOUNT = 100_000_000_000;

/** Of one part, at one time. */
export const MOST_PIECES = 1_000_000;
