/*
 * Gathers what a printed report of one cash session needs: the session with its totals, its
 * expenses, the shop, the time zone and the time of printing. It reloads the session and expenses,
 * then merges them into one flat object, renaming some totals on the way.
 */
import { currencyOf } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import type { ZReportData } from '#documents/cash-register/z-report.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import { sessionExpensesProvider } from '../expenses/list-expenses.ts';
import { cashSessionProvider } from './cash-sessions.ts';
import { readCount } from './notes-and-coins.ts';

/** A cash session as it stands, for `buildZReport`; nothing when there is no such session. */
export async function loadZReport(container: Container, sessionId: string): Promise<ZReportData | undefined> {
  // Both providers are refreshed before the load below, so that the report does not rest on a
  // result from before the latest payment or expense.
  for (const provider of [cashSessionProvider(sessionId), sessionExpensesProvider(sessionId)]) {
    container.refresh(provider);
  }
  const [found, expenses, shop] = await Promise.all([
    container.load(cashSessionProvider(sessionId)),
    container.load(sessionExpensesProvider(sessionId)),
    container.load(documentShopProvider),
  ]);
  // The session is looked up among the live rows of the tenant, so an unknown id ends here.
  if (!found) return undefined;
  const { session, totals } = found;
  const isClosed = session.status === 'closed';
  // The totals are spread first, so a field named further down wins over a total of the same name.
  return {
    ...totals,
    ...{ shop, expenses, zone: container.read(shopZoneProvider), printedAt: container.read(clockProvider)() },
    currency: currencyOf(session.currency),
    number: session.number,
    openedAt: session.openedAt,
    openedByName: session.openedByName,
    closing: isClosed ? session : undefined,
    note: session.note,
    // Money that arrives later changes nothing in what was counted against.
    expectedCash: (isClosed ? session.expectedCash : null) ?? totals.expectedCash,
    stampDuty: totals.stampDutyTotal,
    byMethod: totals.totalsByMethod,
    pieces: readCount(session.denominations),
  };
}
