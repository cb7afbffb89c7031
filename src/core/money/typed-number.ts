/** What somebody typed where a number belongs: that number, nothing, or a text that is none. */
export type TypedNumber = number | undefined | 'invalid';
