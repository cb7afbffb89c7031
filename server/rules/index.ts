import { contactStep } from '../customers/contact-step.ts';
import { phoneStep } from '../customers/phone-step.ts';
import { messageStep } from '../messages/message-step.ts';
import { staleReminders } from '../messages/stale-reminders.ts';
import type { ShopRules } from '../sync/push.ts';
import { usedDeviceStep } from '../used-devices/used-device-step.ts';
import { lastContacts } from './cases/case-contacts.ts';
import { cycleStep } from './cases/case-cycles.ts';
import { agreedVersions, deviceStep } from './cases/case-devices.ts';
import { caseStep } from './cases/case-moves.ts';
import { caseTotals } from './cases/case-totals.ts';
import { customerFigures } from './customers.ts';
import { allocationStep } from './money/allocations.ts';
import { cashSessionStep, cashSessionTotals } from './money/cash-sessions.ts';
import { expenseStep } from './money/expenses.ts';
import { ownCreditPays } from './money/own-credit.ts';
import { paymentStep } from './money/payments.ts';
import { surplusIsCredit } from './money/surplus.ts';
import { primaryNumbers } from './primary-numbers.ts';
import { quoteFigures } from './quotes/quote-figures.ts';
import { quoteContentStep, quoteStep } from './quotes/quote-step.ts';
import { saleMargins, saleStep, voidedSales } from './sales.ts';
import { countedTogether } from './stock/counted-together.ts';
import { countLineStep, countStep } from './stock/inventory-counts.ts';
import { lateCosts } from './stock/late-costs.ts';
import { partStock } from './stock/part-stock.ts';
import { soldDevices } from './stock/sold-devices.ts';
import { casePartStep, movementStep, partStep, saleLineStep } from './stock/stock-steps.ts';
import { takenByRepairs } from './stock/taken-by-repairs.ts';

/** Everything that devices leave to the server: `rules` calculate figures, `steps` do what actions bring about. */
export const shopRules: ShopRules = {
  rules: [
    agreedVersions,
    lastContacts,
    caseTotals,
    surplusIsCredit,
    ownCreditPays,
    countedTogether,
    takenByRepairs,
    voidedSales,
    lateCosts,
    partStock,
    saleMargins,
    soldDevices,
    quoteFigures,
    cashSessionTotals,
    primaryNumbers,
    customerFigures,
    staleReminders,
  ],
  steps: {
    cases: caseStep,
    case_cycles: cycleStep,
    case_items: deviceStep,
    parts: partStep,
    case_parts: casePartStep,
    stock_movements: movementStep,
    customer_phones: phoneStep,
    case_contacts: contactStep,
    payments: paymentStep,
    payment_allocations: allocationStep,
    cash_sessions: cashSessionStep,
    expenses: expenseStep,
    sales: saleStep,
    sale_lines: saleLineStep,
    used_devices: usedDeviceStep,
    messages: messageStep,
    quotes: quoteStep,
    quote_items: quoteContentStep,
    quote_lines: quoteContentStep,
    inventory_counts: countStep,
    inventory_count_lines: countLineStep,
  },
};
