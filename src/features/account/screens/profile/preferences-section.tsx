/*
 * Shows two segmented choices, one for the app language and one for the theme mode. Both take
 * their current value from hooks and keep no copy in local state. A choice goes straight to its
 * setter together with the container, so there is no form and nothing to save or undo here.
 */
import { mdiBrightnessAuto, mdiWeatherNight, mdiWhiteBalanceSunny } from '@mdi/js';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { languageNames } from '#core/l10n/messages.ts';
import { setLanguage } from '#core/l10n/screen-language.ts';
import type { Language } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import { setThemeMode, themeModeProvider, themeModes } from '#core/ui/theme/theme.ts';
import * as texts from '../../texts.ts';

/**
 * The options appear on screen in this order. Each entry is also looked up in languageNames for
 * its label and ends the test id, as in settings-ui-language-fr.
 */
const languages: readonly Language[] = ['fr', 'ar', 'en'];
/**
 * Indexed by the values of themeModes, so a new mode needs an icon here and a label in
 * texts.themeNames.
 */
const themeIcons = { system: mdiBrightnessAuto, light: mdiWhiteBalanceSunny, dark: mdiWeatherNight };

/** Language and appearance. They change at once. */
export function PreferencesSection() {
  const t = useText();
  const container = useContainer();
  const language = useLanguage();

  return (
    <FormSection title={t(texts.preferences)} testId="users.profile.preferences">
      <FieldGroup label={t(texts.appLanguage)} testId="users.profile.language">
        <SegmentedChoice
          label={t(texts.appLanguage)}
          value={language}
          onChange={(chosen) => setLanguage(container, chosen)}
          options={languages.map((value) => ({
            value,
            label: t(languageNames[value]),
            testId: `settings-ui-language-${value}`,
          }))}
        />
      </FieldGroup>
      <FieldGroup label={t(texts.theme)} testId="users.profile.theme">
        <SegmentedChoice
          label={t(texts.theme)}
          value={useWatch(themeModeProvider)}
          onChange={(mode) => setThemeMode(container, mode)}
          options={themeModes.map((value) => ({
            value,
            label: t(texts.themeNames[value]),
            icon: themeIcons[value],
            testId: `users.profile.theme.${value}`,
          }))}
        />
      </FieldGroup>
    </FormSection>
  );
}
