import { readObject } from '#core/data/json.ts';
import { languages, type Text } from './text.ts';

/**
 * A name that the shop has given, with its translations. Languages without one use the name itself.
 *
 *     t(storedText(category.name, category.nameI18n))
 */
export function storedText(plain: string, translations: string | null): Text {
  const given = readObject(translations);
  const names = languages.map((language) => {
    const name = given[language];
    return [language, typeof name === 'string' && name ? name : plain];
  });
  return Object.fromEntries(names) as Text;
}
