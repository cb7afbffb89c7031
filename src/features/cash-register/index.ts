// What other features may use of this one.

export { ClosedRegister } from './components/closed-register.tsx';
export {
  CashRegisterClosed,
  cashSessionForNow,
  openCashSessionId,
} from './data/sessions/open-cash-session.ts';
export { cashRegisterPath, expensesPath } from './paths.ts';
