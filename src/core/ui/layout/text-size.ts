/** How much larger than usual the user has set the text of all pages in the browser: 1.5 is half as large again. */
export function textScale(): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16;
}

/**
 * A length for a style that code sets. It grows with the text, as the build sees to it in CSS.
 *
 *     <span style={{ width: rem(40) }} />
 */
export function rem(pixels: number): string {
  return `${pixels / 16}rem`;
}
