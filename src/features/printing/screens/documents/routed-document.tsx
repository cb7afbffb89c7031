/*
 * Shows the printer choice for one document type and, if the type has a trigger, a switch for
 * automatic printing. The current route comes from the printer resolver. Both controls send their
 * change through one function, which merges it into that route and passes the result to the
 * printers controller. No draft is kept here, so a change is sent as soon as it is made.
 */
import { type DocumentType, documentTypes } from '#core/codes/printing.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { namedOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { documentKinds } from '#documents/document-kinds.ts';
import { paperSizes } from '#documents/paper-sizes.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { isAutomatic, triggerOf } from '#printing/auto-print.ts';
import type { PrintRoute } from '#printing/printers/print-routes.ts';
import { roleFor, takesAny } from '#printing/printers/printer-profile.ts';
import {
  printerResolverProvider,
  printersControllerProvider,
  printersProvider,
} from '#printing/printers/printers-controller.ts';
import { printer } from '../../texts.ts';

/**
 * Takes the place of the shared item_label name from documentTypes, for this section title only.
 */
const deviceLabel = text("Étiquette d'appareil", 'Device label', 'ملصق الجهاز');
const defaultNamed = text('Par défaut ({name})', 'Default ({name})', 'الافتراضية ({name})');
const defaultSystem = text(
  "Par défaut (fenêtre d'impression du système)",
  'Default (system print dialog)',
  'الافتراضية (نافذة الطباعة في النظام)',
);
const defaultNone = text(
  'Par défaut (aucune imprimante)',
  'Default (no printer)',
  'الافتراضية (لا توجد طابعة)',
);
const printAutomatically = text('Imprimer automatiquement', 'Print automatically', 'الطباعة تلقائيًا');

/**
 * The keys must cover each trigger that triggerOf can return, because the switch looks up its
 * detail text here without a fallback.
 */
const triggers = {
  intake: text('Après chaque dépôt', 'After each drop-off', 'بعد كل إيداع'),
  handover: text(
    'Après chaque remise au client',
    'After each hand-over to the customer',
    'بعد كل تسليم للزبون',
  ),
  payment: text('Après chaque encaissement', 'After each payment', 'بعد كل تحصيل'),
  sale: text('Après chaque vente au comptoir', 'After each counter sale', 'بعد كل بيع في المحل'),
  used_device_purchase: text(
    "Après chaque achat d'appareil d'occasion",
    'After each used-device purchase',
    'بعد كل شراء جهاز مستعمل',
  ),
  cash_close: text('Après chaque clôture de caisse', 'After each cash close', 'بعد كل إقفال للصندوق'),
};

/** The settings for one kind of document. */
export function RoutedDocument({ type }: { type: DocumentType }) {
  const t = useText();
  const container = useContainer();
  const settings = useWatch(tenantSettingsProvider);
  const route = useWatch(printerResolverProvider).routeFor(type);
  const candidates = useWatch(printersProvider).filter((one) => takesAny(one, documentKinds[type].sizes));
  // Searched among the candidates, not among all printers. If the route names a printer that is
  // gone or does not take this document's sizes, nothing is found and the field shows the default
  // option.
  const chosen = candidates.find(({ id }) => id === route.printerId);
  const trigger = triggerOf(type);
  // The current route is spread first, so choosing a printer keeps autoPrint, and the reverse.
  // Going back to the default passes printerId as undefined, which still overwrites the old id,
  // because a spread copies a key even when its value is undefined.
  const change = (changes: Partial<PrintRoute>) =>
    void container.read(printersControllerProvider).setRoute({ ...route, ...changes });
  // The options call useDefaultLabel, which is a hook, so they have to be built on every render
  // and cannot move behind a condition.
  return (
    <Section title={t(type === 'item_label' ? deviceLabel : documentTypes.labels[type])}>
      <Stack>
        <SelectField
          label={t(printer)}
          value={chosen?.id ?? ''}
          onChange={(id) => change({ printerId: id || undefined })}
          options={[{ value: '', label: useDefaultLabel(type) }, ...namedOptions(candidates)]}
          testId={`print-routing-printer-${type}`}
        />
        {trigger && (
          <Switch
            label={t(printAutomatically)}
            detail={t(triggers[trigger])}
            checked={isAutomatic(route, settings)}
            onChange={(autoPrint) => change({ autoPrint })}
            testId={`print-routing-auto-${type}`}
          />
        )}
      </Stack>
    </Section>
  );
}

/** The name of the printer that is used if none is chosen. */
function useDefaultLabel(type: DocumentType): string {
  const t = useText();
  const { size } = resolveDocumentPrintSettings(useWatch(tenantSettingsProvider), type);
  const { layout } = paperSizes[size];
  // The default is found in steps: the settings give the type's paper size, the size gives a
  // layout, and the layout gives the role whose default printer is used. A different size in the
  // settings can therefore lead to a different default printer.
  const standard = useWatch(printerResolverProvider).defaultPrinter(roleFor(layout));
  if (standard) return t(defaultNamed, { name: inOwnDirection(standard.name) });
  // Without a default printer, only the page layout is described as going to the system print
  // dialog. For other layouts the label says that there is no printer.
  return t(layout === 'page' ? defaultSystem : defaultNone);
}
