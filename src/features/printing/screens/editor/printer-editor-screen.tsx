/*
 * Edits a saved printer or adds a new one. The outer component looks up the id among the watched
 * printers and shows a not-found page if nothing matches. Otherwise the inner one creates a single
 * form and hands it to the connection and paper fields, which both read and change it. Saving
 * turns the form's values into a printer profile and passes that to the printers controller.
 */
import { mdiPrinterOffOutline } from '@mdi/js';
import { printerSocketsProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Page } from '#core/ui/page/page.tsx';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { SettingsFrame } from '#features/settings/index.ts';
import type { PrinterProfile } from '#printing/printers/printer-profile.ts';
import { printersControllerProvider, printersProvider } from '#printing/printers/printers-controller.ts';
import * as texts from '../../texts.ts';
import { ConnectionFields } from './connection-fields.tsx';
import { PaperFields } from './paper-fields.tsx';
import { checkPrinter, printerForm, printerOf } from './printer-form.ts';

const editPrinter = text("Modifier l'imprimante", 'Edit printer', 'تعديل الطابعة');

export function PrinterEditorScreen({ printerId }: { printerId?: string }) {
  const t = useText();
  const navigator = useNavigator();
  const printer = useWatch(printersProvider).find(({ id }) => id === printerId);
  // No printer can mean two things: without an id a new one is being added, and with an id the
  // printer no longer exists. Without this test, an unknown id would open the form for a new
  // printer.
  const isGone = printerId !== undefined && !printer;
  return (
    <SettingsFrame section="printers">
      {isGone ? (
        <Page title={t(editPrinter)} onBack={navigator.back}>
          <StateView icon={mdiPrinterOffOutline} title={t(texts.noPrinters)} testId="printer-not-found" />
        </Page>
      ) : (
        <PrinterEditor printer={printer} />
      )}
    </SettingsFrame>
  );
}

function PrinterEditor({ printer }: { printer: PrinterProfile | undefined }) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // Only the keys of the socket map matter here, as they name the connections that this device can
  // search and use.
  const offered = Object.keys(useWatch(printerSocketsProvider));
  // The paper size set for intake receipts is passed to printerForm along with the saved printer,
  // if there is one.
  const { size } = resolveDocumentPrintSettings(useWatch(tenantSettingsProvider), 'intake_receipt');
  const form = useForm(printerForm(printer, offered, size), {
    check: checkPrinter,
    // printerOf gets the saved printer along with the values, or undefined for a new one, and the
    // id that the form supplies.
    save: (values, { id }) => container.read(printersControllerProvider).save(printerOf(values, printer, id)),
    done: () => navigator.pop(),
  });
  return (
    <FormPage
      title={t(printer ? editPrinter : texts.addPrinter)}
      form={form}
      testIds={{ save: 'printer-save', cancel: 'printer-cancel' }}
    >
      <ConnectionFields form={form} offered={offered} />
      <PaperFields form={form} printer={printer} />
    </FormPage>
  );
}
