// For the data and screens of other features, and for the server. No screen loads with it.

export { openCashSessionsProvider } from './sessions/cash-sessions.ts';
export { needsOpenSession, openCashSessionId, placeOf } from './sessions/open-cash-session.ts';

// Also used by the server.

export { readBookedTotals } from './sessions/cash-session-totals.ts';
export {
  CashRegisterClosed,
  cashSessionAfter,
  cashSessionAt,
  cashSessionForNow,
  sessionOfPayment,
  whereBooked,
} from './sessions/open-cash-session.ts';
