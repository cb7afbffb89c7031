/** The page on the screen, as a whole. Those below it stay in the document, out of sight. */
export function shownPage(): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>('[data-page]')].find((page) => page.checkVisibility());
}
