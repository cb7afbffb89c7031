/*
 * Shows the language and regional settings, of which only the app's own language can be changed
 * here. `LanguageSettingsScreen` reads the shop's values with `useWatch` and puts them in plain
 * rows. `AppLanguage` takes the current language from `useLanguage` and hands a choice to
 * `setLanguage` together with the provider container. Neither component keeps state of its own.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { languageNames } from '#core/l10n/messages.ts';
import { setLanguage } from '#core/l10n/screen-language.ts';
import type { Language } from '#core/l10n/text.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { arabicDigitsSetting, dateFormatSetting } from '#core/shop/format-settings.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { documentLocaleSetting } from '#documents/print-settings.ts';
import { SettingsGroup, SettingsValue } from '../../components/settings-group.tsx';
import { ReadOnlyNote, SettingsPage } from '../../components/settings-page.tsx';
import * as texts from './texts.ts';

/**
 * Also sets the order of the radio buttons. The type only rejects unknown codes, so a language
 * added to `Language` is not offered until it is listed here.
 */
const offered: readonly Language[] = ['fr', 'ar', 'en'];

/** The app's language on this device, and the languages of the shop's documents. */
export function LanguageSettingsScreen() {
  const t = useText();
  // There are two fallbacks. A setting without a value counts as 'fr', and a code that the map
  // does not know gives undefined, which becomes the French name in the row below.
  const documentLanguage = texts.documentLanguages.get(useWatch(documentLocaleSetting) ?? 'fr');
  // The `useWatch` calls inside this JSX are hooks as well, so a row cannot be made conditional
  // unless its call is first moved above the `return`.
  return (
    <SettingsPage section="language">
      <SettingsGroup
        title={t(texts.appLanguage)}
        description={t(texts.onThisDevice)}
        instant
        testId="settings-ui-language"
      >
        <AppLanguage />
      </SettingsGroup>
      <ReadOnlyNote />
      <SettingsGroup title={t(texts.languages)}>
        <SettingsValue label={t(texts.documentLanguage)} value={t(documentLanguage ?? languageNames.fr)} />
      </SettingsGroup>
      <SettingsGroup title={t(texts.formats)}>
        <SettingsValue
          label={t(texts.digits)}
          value={t(useWatch(arabicDigitsSetting) ? texts.arabicIndic : texts.latin)}
          hint={t(texts.digitsWhere)}
        />
        <SettingsValue
          label={t(texts.dateFormat)}
          value={isolate(useWatch(dateFormatSetting) ?? 'dd/mm/yyyy')}
          hint={t(texts.dateFormatWhere)}
        />
      </SettingsGroup>
      <SettingsGroup title={t(texts.zoneAndCurrency)} description={t(texts.zoneExplained)}>
        <SettingsValue label={t(texts.zone)} value={useWatch(shopZoneProvider)} />
        <SettingsValue
          label={t(texts.currency)}
          value={useWatch(shopCurrencyProvider)}
          hint={t(texts.currencyStays)}
        />
      </SettingsGroup>
    </SettingsPage>
  );
}

/**
 * The selected button follows `useLanguage` and not the click, so it moves once `setLanguage` has
 * changed the language.
 */
function AppLanguage() {
  const t = useText();
  const container = useContainer();
  return (
    <RadioGroup
      label={t(texts.appLanguage)}
      hideLabel
      value={useLanguage()}
      onChange={(language) => setLanguage(container, language)}
      options={offered.map((language) => ({
        value: language,
        label: t(languageNames[language]),
        testId: `settings-ui-language-${language}`,
      }))}
    />
  );
}
