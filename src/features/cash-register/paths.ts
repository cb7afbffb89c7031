/**
 * Paths of the register and of the expenses, without any imports.
 */
export const cashRegisterPath = '/cash-register';
export const expensesPath = '/expenses';
