/*
 * Puts together the printed report of a session and hands it to the printing feature, through a
 * dialog or automatically after closing. Both ways go through `loadReport`, so they print the same
 * content.
 */
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { zReport } from '#documents/cash-register/z-report.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import type { PrintSubject } from '#features/printing/data/index.ts';
import { printAutomatically, showPrintDialog } from '#features/printing/index.ts';
import { sessionExpensesProvider } from '../../data/expenses/list-expenses.ts';
import { cashSessionProvider } from '../../data/sessions/cash-sessions.ts';
import { readCount } from '../../data/sessions/notes-and-coins.ts';

/** Offers to print or send the report of a session. */
export async function printSessionReport(container: Container, sessionId: string): Promise<void> {
  // Without a session there is no report, and no dialog opens.
  const report = await loadReport(container, sessionId);
  if (report) await showPrintDialog(container, report);
}

/** Prints the report, if the shop has chosen to print it automatically. */
export function printReportAfterClosing(container: Container, sessionId: string): Promise<void> {
  // The loading is passed as a function, so nothing is read until `printAutomatically` calls it.
  return printAutomatically(container, 'cash_close', () => loadReport(container, sessionId));
}

async function loadReport(container: Container, sessionId: string): Promise<PrintSubject | undefined> {
  // The count that was saved a moment ago may not have reached the screen yet.
  container.refresh(cashSessionProvider(sessionId));
  // The three reads run side by side, and if one fails, the whole report fails rather than
  // printing with a gap.
  const [day, expenses, shop] = await Promise.all([
    container.load(cashSessionProvider(sessionId)),
    container.load(sessionExpensesProvider(sessionId)),
    container.load(documentShopProvider),
  ]);
  if (!day) return undefined;
  // The time is taken once here, so writing the report again with other settings keeps the same
  // `now`.
  const data = {
    ...day,
    expenses,
    shop,
    pieces: readCount(day.session.denominations),
    zone: container.read(shopZoneProvider),
    now: container.read(clockProvider)(),
    currency: container.read(shopCurrencyProvider),
  };
  return { type: 'z_report', write: (settings) => zReport(data, settings) };
}
