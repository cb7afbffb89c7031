// What other features may use of this one.

export { ClosedRegister } from './components/closed-register.tsx';
export { openCashSessionsProvider } from './data/sessions/cash-sessions.ts';
export {
  CashRegisterClosed,
  cashSessionForNow,
  needsOpenSession,
  openCashSessionId,
  sessionOfPayment,
} from './data/sessions/open-cash-session.ts';
export { placeOf } from './data/sessions/run-register.ts';
export { cashRegisterPath, expensesPath } from './paths.ts';
