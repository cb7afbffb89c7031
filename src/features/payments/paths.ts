/**
 * Gives the path of the payments, which the feature's index passes on.
 */
export const paymentsPath = '/payments';
