// The screens and components that other features show, and the paths to them.

export { ClosedRegister } from './components/closed-register.tsx';
export { cashRegisterPath, expensesPath } from './paths.ts';
