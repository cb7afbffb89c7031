// For the data and screens of other features, and for the server. No screen loads with it.

export { chatNumberOf } from './chat-number.ts';
export { customerTagOptionsProvider } from './customer-filter-options.ts';
export type { CustomerSummary } from './customer-list.ts';
export { customerMatchesProvider, type PickedCustomer } from './customer-matches.ts';
export { PhoneAlreadyUsed } from './customer-phones.ts';
export {
  type CustomerProfile,
  customerDetailProvider,
  primaryPhoneOf,
  readCustomerProfile,
  whatsappPhoneOf,
} from './customer-profile.ts';
export { named, withNumber } from './customer-search.ts';
export { customerToServe, requireCustomer } from './require-customer.ts';
export { addCustomerPhone, createCustomer } from './save-customer.ts';

// Also used by the server.

export { phoneColumns } from './customer-phones.ts';
export { type CustomerInput, customerColumns } from './save-customer.ts';
export { findMisjudgedNumbers } from './wrong-numbers.ts';
