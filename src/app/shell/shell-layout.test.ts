/*
 * Checks `shellLayout` with a table of situations, each laid over the same defaults.
 */
import { expect, it } from 'vitest';
import { shellLayout } from './shell-layout.ts';

/**
 * Each row only names what differs from this.
 */
const usual = { windows: false, isCollapsed: false, mayCreate: true, current: 'cases' } as const;

// The columns are the name, the changes, the expected side navigation and the expected place of
// the new repair button. The Windows row sets `isCollapsed` and still expects `expanded`, because
// only a desktop without `windows` can collapse.
it.each([
  ['a phone', { formFactor: 'phone' }, undefined, 'floating'],
  ['a phone elsewhere', { formFactor: 'phone', current: 'customers' }, undefined, undefined],
  ['a narrow window on Windows', { formFactor: 'phone', windows: true }, undefined, 'floating'],
  ['a tablet', { formFactor: 'tablet', current: 'customers' }, 'rail', 'foot'],
  ['a desktop', { formFactor: 'desktop' }, 'expanded', 'foot'],
  ['a desktop, made narrow', { formFactor: 'desktop', isCollapsed: true }, 'collapsed', 'foot'],
  ['Windows', { formFactor: 'desktop', windows: true, isCollapsed: true }, 'expanded', 'foot'],
  ['half the screen on Windows', { formFactor: 'tablet', windows: true }, 'collapsed', 'foot'],
  ['somebody who may not create repairs', { formFactor: 'desktop', mayCreate: false }, 'expanded', undefined],
] as const)('%s', (_name, situation, sideNav, newRepair) => {
  // `toMatchObject` compares just these two fields, so `canCollapse` is not checked.
  expect(shellLayout({ ...usual, ...situation })).toMatchObject({ sideNav, newRepair });
});
