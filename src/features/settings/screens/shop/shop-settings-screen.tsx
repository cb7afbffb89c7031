/*
 * Shows the shop's name, contact details and opening hours as plain rows, followed by links into
 * the guided set-up. The values are watched settings, so the rows follow them when they change.
 * Editing happens elsewhere: the screen itself writes nothing.
 */
import { weekdays } from '#core/codes/weekdays.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { shopEmailSetting, shopPhonesSetting, shortNameSetting } from '#core/shop/shop-contact.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { SetupSteps } from '#features/setup/index.ts';
import { SettingsGroup, SettingsValue } from '../../components/settings-group.tsx';
import { SettingsPage } from '../../components/settings-page.tsx';
import { mapLinkSetting, openingHoursSetting } from '../../data/shown-settings.ts';
import * as texts from './texts.ts';

/** The shop's name and contact details. */
export function ShopSettingsScreen() {
  const t = useText();
  // Without a value the whole group of hours is hidden. With one, all weekdays are listed, and a
  // day that has no entry reads as closed.
  const hours = useWatch(openingHoursSetting);
  // Each number is isolated by itself before joining, not the list as a whole. `map` also passes
  // the index as a second argument, so `isolate` cannot gain an optional second parameter without
  // affecting this call.
  const phones = joinFacts(useWatch(shopPhonesSetting).map(isolate));
  // `SetupSteps` has to stay last, because the note at the top tells the reader to look for it at
  // the end of the page.
  return (
    <SettingsPage section="shop">
      <Note testId="settings-read-only">{t(texts.changedWhere)}</Note>
      <SettingsGroup title={t(texts.identity)}>
        <SettingsValue label={t(texts.shortName)} value={useWatch(shortNameSetting)} />
      </SettingsGroup>
      <SettingsGroup title={t(texts.contact)}>
        <SettingsValue label={t(texts.phones)} value={phones} />
        <SettingsValue label={t(texts.email)} value={useWatch(shopEmailSetting)} />
        <SettingsValue label={t(texts.mapLink)} value={useWatch(mapLinkSetting)} />
      </SettingsGroup>
      {hours && (
        <SettingsGroup title={t(texts.openingHours)} testId="settings-shop-hours">
          {weekdays.all.map((day) => (
            <SettingsValue
              key={day}
              label={t(weekdays.labels[day])}
              value={hours.get(day) ?? t(texts.closed)}
            />
          ))}
        </SettingsGroup>
      )}
      <SetupSteps />
    </SettingsPage>
  );
}
