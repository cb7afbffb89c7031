/*
 * Checks that `zoneOf` keeps a known zone name and answers anything else with Algiers.
 */
import { expect, it } from 'vitest';
import { zoneOf } from './zone.ts';

it('falls back to Algiers for a zone that the device does not know', () => {
  expect(['Europe/Paris', 'Mars/Olympus', '', undefined].map(zoneOf)).toEqual([
    'Europe/Paris',
    'Africa/Algiers',
    'Africa/Algiers',
    'Africa/Algiers',
  ]);
});
