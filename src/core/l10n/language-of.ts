const arabic = /\p{Script=Arabic}/u;
const latin = /\p{Script=Latin}/u;

/**
 * The language in which a screen reader should say a typed text, such as a name. Undefined if it is that of the page.
 *
 *     <bdi lang={languageOf(customer.name)}>{customer.name}</bdi>
 */
export function languageOf(text: string): 'ar' | 'fr' | undefined {
  const isArabicPage = document.documentElement.lang === 'ar';
  if (arabic.test(text)) return isArabicPage ? undefined : 'ar';
  return isArabicPage && latin.test(text) ? 'fr' : undefined;
}
