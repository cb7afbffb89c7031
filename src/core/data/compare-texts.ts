/**
 * Puts texts in the order of a dictionary: `names.toSorted(compareTexts)`. One order for all three languages, so that a
 * list does not jump when the language changes.
 */
export const { compare: compareTexts } = new Intl.Collator('fr', { numeric: true });
