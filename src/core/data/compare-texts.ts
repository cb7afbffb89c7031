/**
 * Compares texts in the order of a dictionary: `names.toSorted(compareTexts)`. All languages use the same order, so that lists
 * stay as they are when the language changes.
 */
export const { compare: compareTexts } = new Intl.Collator('fr', { numeric: true });
