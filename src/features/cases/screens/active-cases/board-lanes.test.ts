import { expect, it } from 'vitest';
import type { CaseSummary } from '../../data/case-summary.ts';
import { caseBoardLanes } from './board-lanes.ts';

const repair = (id: string, technicianName: string | null, priority = 'normal') =>
  ({ id, technicianId: technicianName, technicianName, priority }) as CaseSummary;

const repairs = [
  repair('1', 'zahra'),
  repair('2', 'Amel'),
  repair('3', null),
  repair('4', 'zahra', 'urgent'),
];

it.each([
  ['none', ['all: 1 2 3 4']],
  ['technician', ['unassigned: 3', 'Amel: 2', 'zahra: 1 4']],
  ['priority', ['urgent: 4', 'normal: 1 2 3']],
] as const)('divides the board by %s', (divide, expected) => {
  const lanes = caseBoardLanes(repairs, divide);
  expect(lanes.map(({ key, repairs: own }) => `${key}: ${own.map(({ id }) => id).join(' ')}`)).toEqual(
    expected,
  );
});
