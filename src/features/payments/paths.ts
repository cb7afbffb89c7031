export const paymentsPath = '/payments';
export const cashRegisterPath = '/cash-register';
export const expensesPath = '/expenses';
