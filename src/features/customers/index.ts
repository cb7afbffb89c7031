// The screens and components that other features show, and the paths to them.

export { contactIcons } from './components/contact-icons.ts';
export { CustomerFlagBadges } from './components/customer-flag-badges.tsx';
export { addCustomer, pickCustomer } from './components/pick-customer.tsx';
export { customerPath, customersPath } from './paths.ts';
