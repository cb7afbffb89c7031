import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { isAutomatic } from '#printing/auto-print.ts';
import {
  printerResolverProvider,
  printersControllerProvider,
} from '#printing/printers/printers-controller.ts';

const printInFuture = text(
  "Imprimer automatiquement à l'avenir (étiquettes + reçu)",
  'Print automatically in the future (labels + receipt)',
  'الطباعة تلقائيًا مستقبلًا (الملصقات + الوصل)',
);

const papers = ['item_label', 'intake_receipt'] as const;

/** Whether this device prints what belongs to an intake by itself, to be decided where one has just printed it. */
export function PrintAfterIntake() {
  const t = useText();
  const container = useContainer();
  const settings = useWatch(tenantSettingsProvider);
  const resolver = useWatch(printerResolverProvider);
  const routes = papers.map((type) => resolver.routeFor(type));
  return (
    <Checkbox
      label={t(printInFuture)}
      checked={routes.every((route) => isAutomatic(route, settings))}
      onChange={(autoPrint) => {
        const controller = container.read(printersControllerProvider);
        for (const route of routes) void controller.setRoute({ ...route, autoPrint });
      }}
      testId="intake-success-auto-print"
    />
  );
}
