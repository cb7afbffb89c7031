/** One of these rights opens the list of expenses. Whoever records them has to find and correct their own. */
export const seesExpenses = ['payments.view', 'expenses.manage'] as const;
