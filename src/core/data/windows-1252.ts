/** The characters for the bytes 128 to 159, with a space for those that have none. All others are the same as in Unicode. */
export const windows1252Letters = '€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ';

/** Reads a text as Excel writes it on a French machine. Some versions of Node.js read it as Latin-1, which has no œ, ’ or €. */
export function readWindows1252(bytes: Uint8Array): string {
  const text = new TextDecoder('windows-1252').decode(bytes);
  return text.replace(/[\x80-\x9f]/g, (letter) => windows1252Letters[letter.charCodeAt(0) - 128]!);
}
