/*
 * Lists the printers that `printersProvider` holds, with one section per role, and leads to the
 * pages for adding a printer and for choosing printers per document. The list is watched, so a
 * printer that is added, changed or removed elsewhere shows up here without a reload. What can be
 * done with a single printer is left to its row.
 */
import { mdiPlus, mdiPrinterOffOutline, mdiRoutes } from '@mdi/js';
import { printerRoles } from '#core/codes/printing.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { SettingsPage } from '#features/settings/index.ts';
import { printersProvider } from '#printing/printers/printers-controller.ts';
import { documentPrintersPath, newPrinterPath } from '../../paths.ts';
import * as texts from '../../texts.ts';
import { PrinterRow } from './printer-row.tsx';

const ofThisDevice = text(
  'Imprimantes de cet appareil. Chaque appareil a ses propres réglages.',
  'Printers of this device. Each device has its own settings.',
  'طابعات هذا الجهاز. لكل جهاز إعداداته الخاصة.',
);
const documentsExplained = text(
  "L'imprimante de chaque document et l'impression automatique",
  "Each document's printer and automatic printing",
  'طابعة كل مستند والطباعة التلقائية',
);

/** This device's printers, grouped by use. */
export function PrintersScreen() {
  const t = useText();
  const navigator = useNavigator();
  const printers = useWatch(printersProvider);
  // The main button of the settings page. It opens the path for a new printer and creates nothing
  // itself.
  const add = { label: t(texts.addPrinter), icon: mdiPlus, onPress: () => navigator.push(newPrinterPath) };
  return (
    <SettingsPage section="printers" primary={add}>
      <Note size="m">{t(ofThisDevice)}</Note>
      <Section>
        <SectionRow
          start={<Icon path={mdiRoutes} size={24} />}
          label={t(texts.documentsAndPrinters)}
          detail={t(documentsExplained)}
          onPress={() => navigator.push(documentPrintersPath)}
          testId="printers-documents"
        />
      </Section>
      {printers.length === 0 && (
        <StateView icon={mdiPrinterOffOutline} title={t(texts.noPrinters)} testId="printers-empty" />
      )}
      {printerRoles.all.map((role) => {
        // Sections follow the order of `printerRoles.all`, and printers keep their order from the
        // provider within a section.
        const ofRole = printers.filter((printer) => printer.role === role);
        // A role without printers gets no heading. With no printers at all, each role ends here
        // and the empty state above stands alone.
        if (ofRole.length === 0) return null;
        return (
          <Section key={role} title={t(printerRoles.labels[role])}>
            {ofRole.map((printer) => (
              <PrinterRow key={printer.id} printer={printer} />
            ))}
          </Section>
        );
      })}
    </SettingsPage>
  );
}
