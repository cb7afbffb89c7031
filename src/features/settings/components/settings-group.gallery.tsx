/*
 * Shows a sample of a read-only settings page for the gallery. It combines the note about the
 * website, a group with both a description and the instant note, and two values. The email is null
 * on purpose of the sample: its row shows the text for a setting that is not set.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { SettingsGroup, SettingsValue } from './settings-group.tsx';
import { SettingsPage } from './settings-page.tsx';

const identity = text('Identité', 'Identity', 'الهوية');
const name = text('Nom', 'Name', 'الاسم');
const email = text('E-mail', 'Email', 'البريد الإلكتروني');
const shown = text('Affiché sur les reçus.', 'Shown on receipts.', 'يظهر على الوصولات.');

export function Settings() {
  const t = useText();
  return (
    <Sample name="a section that is changed on the website" wide>
      <Screen height={480}>
        <SettingsPage section="shop" readOnly>
          <SettingsGroup title={t(identity)} description={t(shown)} instant>
            <SettingsValue label={t(name)} value="Atelier Benali" hint={t(shown)} />
            <SettingsValue label={t(email)} value={null} />
          </SettingsGroup>
        </SettingsPage>
      </Screen>
    </Sample>
  );
}
