/*
 * Works out which actions a member gets on one sale and what each of them runs. The hook watches
 * permissions, shop settings, time and zone, derives from them how the sale stands for voiding and
 * writing off, and passes both answers to a table of actions. The function that comes back from
 * useRecordActions is then called twice on the same sale, once for collecting alone and once for
 * the rest. Without a sale, nothing is offered.
 */
import { mdiCancel, mdiCashOff, mdiCashPlus, mdiPrinter } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { collectPayment, print } from '#core/l10n/messages.ts';
import { useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { nowProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { type RecordAction, useRecordActions } from '#core/ui/actions/record-actions.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import {
  needsConnection,
  takeCustomerPayment,
  writeOffRest,
  writeOffSale,
} from '#features/payments/index.ts';
import { printSale } from '#features/printing/index.ts';
import type { SaleDetail } from '../../../data/history/sale-detail.ts';
import { canWriteOffSale, type VoidLock, voidLock } from '../../../data/void-sale.ts';
import { voidSale } from './texts.ts';
import { askToVoidSale } from './void-sale-dialog.tsx';

interface SaleActions {
  /** Takes what is still owed. */
  readonly collect: PageAction | undefined;
  readonly actions: readonly PageAction[];
  /** This member could have voided the sale on its own day. */
  readonly isTooLate: boolean;
}

/** The actions that this member has on a sale. */
export function useSaleActions(sale: SaleDetail | undefined): SaleActions {
  const mayVoid = useWatch(currentPermissionsProvider).has('sales.void');
  const settings = useWatch(tenantSettingsProvider);
  const now = useWatch(nowProvider);
  const zone = useWatch(shopZoneProvider);
  // One moment serves both checks below, so voiding and writing off are judged by the same time,
  // zone and settings.
  const moment = { settings, now, zone };
  const lock = sale && voidLock(sale, moment);
  // The hook must run on every render, so the table is built even without a sale. The lock is
  // undefined then, and writing off is refused.
  const offer = useRecordActions(saleActions(lock, sale !== undefined && canWriteOffSale(sale, moment)));
  return {
    collect: sale && offer(sale, { collect: 'sale-collect' })[0],
    actions: sale ? offer(sale, { print: 'sale-print', void: 'sale-void', writeOff: 'sale-write-off' }) : [],
    isTooLate: mayVoid && lock === 'isTooLate',
  };
}

function saleActions(lock: VoidLock | undefined, canWriteOff: boolean) {
  return {
    // The customer pays what they owe, the oldest debt first.
    collect: {
      label: collectPayment,
      icon: mdiCashPlus,
      intent: 'positive',
      needs: ['payments.create'],
      // A sale that still owes 500 without a customer does not fit, since there is nobody whose
      // debts could be paid.
      fits: ({ owed, customerId }) => owed > 0 && customerId !== null,
      offline: needsConnection,
      // The assertion on customerId leans on fits above, which refuses null.
      run: (container, { customerId }) => takeCustomerPayment(container, customerId!),
    },
    print: {
      label: print,
      icon: mdiPrinter,
      intent: 'print',
      blocked: ({ lines }) => lines.length === 0,
      run: (container, { id }) => printSale(container, id),
    },
    void: {
      label: voidSale,
      icon: mdiCancel,
      intent: 'danger',
      needs: ['sales.void'],
      // A voided sale does not fit at all. One that is merely too late still fits, but is blocked
      // by the next line.
      fits: () => lock !== 'isVoided',
      blocked: () => lock === 'isTooLate',
      run: askToVoidSale,
    },
    writeOff: {
      label: writeOffRest,
      icon: mdiCashOff,
      intent: 'danger',
      needs: ['payments.write_off'],
      fits: () => canWriteOff,
      offline: needsConnection,
      run: (container, sale) => writeOffSale(container, { ...sale, customerId: sale.customerId! }),
    },
  } satisfies Record<string, RecordAction<SaleDetail>>;
}
