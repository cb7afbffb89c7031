/** The letters of its bytes from 128 to 159, with a space where it has none. All others are those of Unicode. */
export const windows1252Letters = '€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ';

/** A text as Excel writes it on a French machine. Some versions of Node.js take it for Latin-1, which has no œ, ’ or €. */
export function readWindows1252(bytes: Uint8Array): string {
  const text = new TextDecoder('windows-1252').decode(bytes);
  return text.replace(/[\x80-\x9f]/g, (letter) => windows1252Letters[letter.charCodeAt(0) - 128]!);
}
