import type { Viewer } from './viewer.ts';

/** Who looks, for tests: somebody of the shop `shop` who sees everything, but for what the facts say. */
export function someViewer(facts: Partial<Viewer> = {}): Viewer {
  const sees = { seesRepairs: 'all', seesCosts: true, seesSellers: true } as const;
  return { tenantId: 'shop', userId: 'karim', ...sees, ...facts };
}
