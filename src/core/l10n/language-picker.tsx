/*
 * Shows a menu with one entry for each supported language and ticks the current one. A choice goes
 * to `setLanguage` with the container, and the watched providers then bring the new language back
 * to this button.
 */
import { mdiTranslate } from '@mdi/js';
import { useContainer } from '#core/providers/react.tsx';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';
import { useLanguage, useText } from './language.ts';
import { languageLabel, languageNames } from './messages.ts';
import { setLanguage } from './screen-language.ts';
import { languages } from './text.ts';

/** The button that switches the whole app to another language. */
export function LanguagePicker() {
  const t = useText();
  const container = useContainer();
  const current = useLanguage();
  return (
    <MenuButton
      label={t(languageLabel)}
      icon={mdiTranslate}
      testId="shell.language"
      actions={languages.map((language) => ({
        label: t(languageNames[language]),
        checked: language === current,
        // The language changes at once; the returned promise settles after storing.
        onPress: () => setLanguage(container, language),
        testId: `shell.language.${language}`,
      }))}
    />
  );
}
