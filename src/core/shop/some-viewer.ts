import type { Viewer } from './viewer.ts';

/** A viewer for tests: somebody of the shop `shop` who sees everything, except as the facts say. */
export function someViewer(facts: Partial<Viewer> = {}): Viewer {
  const sees = { seesRepairs: 'all', seesCosts: true, seesSellers: true } as const;
  return { tenantId: 'shop', userId: 'karim', ...sees, ...facts };
}
