// The screens and components that other features show, and the paths to them.

export { CashDrawer } from './components/cash-drawer.tsx';
export { ClosedRegister } from './components/closed-register.tsx';
export { cashRegisterPath, expensesPath } from './paths.ts';
