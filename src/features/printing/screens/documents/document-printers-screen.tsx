/*
 * Shows one block of settings for each routable document, within the printers section of the
 * settings. The screen keeps no state and saves nothing itself: each block gets only its document
 * type, then reads and changes the route for that type on its own.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { routableDocuments } from '#documents/document-kinds.ts';
import { SettingsPage } from '#features/settings/index.ts';
import { documentsAndPrinters } from '../../texts.ts';
import { RoutedDocument } from './routed-document.tsx';

const explained = text(
  "Réglage propre à cet appareil : chaque document part sur l'imprimante choisie, sinon sur l'imprimante par défaut de son usage.",
  'Setting for this device only: each document goes to the chosen printer, else to the default printer for its use.',
  'إعداد خاص بهذا الجهاز: يُطبع كل مستند على الطابعة المختارة، وإلا فعلى الطابعة الافتراضية لاستعماله.',
);

/** Chooses a printer for each kind of document, and what is printed automatically. */
export function DocumentPrintersScreen() {
  const t = useText();
  const navigator = useNavigator();
  // The blocks follow the order of routableDocuments, so a type added to that list appears here
  // without a change to this screen.
  return (
    <SettingsPage section="printers" title={t(documentsAndPrinters)} onBack={navigator.back}>
      <Note size="m">{t(explained)}</Note>
      {routableDocuments.map((type) => (
        <RoutedDocument key={type} type={type} />
      ))}
    </SettingsPage>
  );
}
