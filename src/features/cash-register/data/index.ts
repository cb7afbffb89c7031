// For the data and screens of other features, and for the server. No screen loads with it.

export { openCashSessionsProvider } from './sessions/cash-sessions.ts';
export { needsOpenSession, openCashSessionId } from './sessions/open-cash-session.ts';
export { placeOf } from './sessions/run-register.ts';

// Also used by the server.

export { readCashSessionTotals } from './sessions/cash-session-totals.ts';
export {
  CashRegisterClosed,
  cashSessionAt,
  cashSessionForNow,
  sessionOfPayment,
} from './sessions/open-cash-session.ts';
