/*
 * Lets one checkbox stand for the automatic printing of two documents, the item label and the
 * intake receipt. The routes come from the printer resolver, and a change goes back through the
 * printers controller, one route at a time. The component keeps no state, so the tick follows the
 * watched providers.
 */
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

/** A choice to print automatically after each intake from now on. Shown where the user has just printed by hand. */
export function PrintAfterIntake() {
  const t = useText();
  const container = useContainer();
  const settings = useWatch(tenantSettingsProvider);
  const resolver = useWatch(printerResolverProvider);
  const routes = papers.map((type) => resolver.routeFor(type));
  // Ticked only when both routes are automatic. If just one is, the box is clear, and ticking it
  // turns both on.
  return (
    <Checkbox
      label={t(printInFuture)}
      checked={routes.every((route) => isAutomatic(route, settings))}
      onChange={(autoPrint) => {
        const controller = container.read(printersControllerProvider);
        // The rest of each route is copied, so a chosen printer survives the change of autoPrint.
        for (const route of routes) void controller.setRoute({ ...route, autoPrint });
      }}
      testId="intake-success-auto-print"
    />
  );
}
