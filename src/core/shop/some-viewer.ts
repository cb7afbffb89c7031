import type { Viewer } from './viewer.ts';

/** Who looks, for tests: somebody of the shop `shop` who sees everything, but for what the facts say. */
export function someViewer(facts: Partial<Viewer> = {}): Viewer {
  return { tenantId: 'shop', userId: 'karim', seesRepairs: 'all', seesCosts: true, ...facts };
}
