// What other features may use of this one.

export { PhoneAlreadyUsed } from './data/customer-phones.ts';
export { type CustomerInput, createCustomer } from './data/save-customer.ts';
export { CustomerMissing, requireCustomer } from './data/write-customer.ts';
