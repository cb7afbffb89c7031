import { casePath } from '#features/cases/index.ts';
import { customerPath } from '#features/customers/index.ts';
import { partPath } from '#features/parts/index.ts';
import type { RefusedChange } from '../../data/refused-changes.ts';

const pathsByTable: Readonly<Record<string, ((id: string) => string) | undefined>> = {
  cases: casePath,
  customers: customerPath,
  parts: partPath,
};

/** The page that shows the record, or the repair that it belongs to. What is deleted has none. */
export function issueLink({ operation, caseId, isDeleted }: RefusedChange): string | undefined {
  const { entity, entityId } = operation;
  if (isDeleted) return undefined;
  return pathsByTable[entity]?.(entityId) ?? (caseId ? casePath(caseId) : undefined);
}
