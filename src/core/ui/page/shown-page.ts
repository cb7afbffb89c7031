/** The visible page. The pages below it stay in the document, but are hidden. */
export function shownPage(): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>('[data-page]')].find((page) => page.checkVisibility());
}
