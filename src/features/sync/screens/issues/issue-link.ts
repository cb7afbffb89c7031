import type { RefusedChange } from '../../data/refused-changes.ts';

const pages: Readonly<Record<string, string | undefined>> = {
  cases: '/cases',
  customers: '/customers',
  parts: '/parts',
};

/** The page that shows the record, or the repair that it belongs to. */
export function issueLink({ operation: { entity, entityId }, caseId }: RefusedChange): string | undefined {
  const page = pages[entity];
  if (page) return `${page}/${entityId}`;
  return caseId && `/cases/${caseId}`;
}
