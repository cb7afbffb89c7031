/*
 * Checks which destinations the navigation shows to a member who holds a single permission, under
 * various shop settings. The real list is filtered, so the expected keys stand in its order, and a
 * new destination without permissions has to be added to every row.
 */
import { expect, it } from 'vitest';
import { destinations, isDestinationVisible } from './destinations.ts';

// Dashboard and scan are in each row because their lists of permissions are empty. Settings that
// leave out a gate use its default: `sales.create` alone shows sales, but used devices only once
// they are enabled. The value false hides the quotes, while the string 'no' does not.
it.each([
  ['cases.view_assigned', {}, ['dashboard', 'cases', 'scan', 'history']],
  ['sales.create', {}, ['dashboard', 'scan', 'sales']],
  ['sales.create', { 'used_devices.enabled': true }, ['dashboard', 'scan', 'sales', 'used_devices']],
  ['cash.manage', {}, ['dashboard', 'scan', 'payments']],
  ['quotes.view', { 'quotes.enabled': false }, ['dashboard', 'scan']],
  ['quotes.view', { 'quotes.enabled': 'no' }, ['dashboard', 'scan', 'quotes']],
] as const)('with %s and the settings %j the navigation shows %j', (permission, settings, keys) => {
  const visible = destinations.filter((one) => isDestinationVisible(one, new Set([permission]), settings));
  expect(visible.map(({ key }) => key)).toEqual(keys);
});
