// What other features may use of this one.

export { contactIcons } from './components/contact-icons.ts';
export { CustomerFlagBadges } from './components/customer-flag-badges.tsx';
export { addCustomer, type PickedCustomer, pickCustomer } from './components/pick-customer.tsx';
export { customerTagOptionsProvider } from './data/customer-filter-options.ts';
export type { CustomerSummary } from './data/customer-list.ts';
export { customerMatchesProvider } from './data/customer-matches.ts';
export { PhoneAlreadyUsed } from './data/customer-phones.ts';
export { type CustomerProfile, customerDetailProvider } from './data/customer-profile.ts';
export { named, withNumber } from './data/customer-search.ts';
export { judgeNumber } from './data/judge-number.ts';
export { requireCustomer } from './data/require-customer.ts';
export { createCustomer } from './data/save-customer.ts';
export { customerPath } from './paths.ts';
