import { mdiCancel, mdiPrinter } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { print } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { nowProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { printSale } from '#features/printing/index.ts';
import type { SaleDetail } from '../../../data/history/sale-detail.ts';
import { voidLock } from '../../../data/void-sale.ts';
import { voidSale } from './texts.ts';
import { askToVoidSale } from './void-sale-dialog.tsx';

/** What can be done with a sale, once it is loaded, and whether a member who may void it comes too late for that. */
export function useSaleActions(sale: SaleDetail | undefined): { actions: PageAction[]; isTooLate: boolean } {
  const t = useText();
  const container = useContainer();
  const mayVoid = useWatch(currentPermissionsProvider).has('sales.void');
  const settings = useWatch(tenantSettingsProvider);
  const now = useWatch(nowProvider);
  const zone = useWatch(shopZoneProvider);
  if (!sale) return { actions: [], isTooLate: false };
  const lock = voidLock(sale, { settings, now, zone });
  const printing: PageAction = {
    label: t(print),
    icon: mdiPrinter,
    intent: 'print',
    testId: 'sale-print',
    ...(sale.lines.length > 0 && { onPress: () => printSale(container, sale.id) }),
  };
  const voiding: PageAction = {
    label: t(voidSale),
    icon: mdiCancel,
    intent: 'danger',
    testId: 'sale-void',
    ...(!lock && { onPress: () => askToVoidSale(container, sale) }),
  };
  const isOffered = mayVoid && lock !== 'isVoided';
  return {
    actions: isOffered ? [printing, voiding] : [printing],
    isTooLate: mayVoid && lock === 'isTooLate',
  };
}
