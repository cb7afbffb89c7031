import { appDatabaseProvider } from '#core/db/app-database.ts';
import { service } from '#core/providers/index.ts';
import { caseViewerProvider } from '#core/shop/case-viewer.ts';
import { readCaseDetail } from './detail/case-detail.ts';

/**
 * Reads a repair as it is stored at this moment, for what is done with it: a screen may show it a change behind.
 *
 *     const detail = await container.read(caseReaderProvider)(caseId);
 */
export const caseReaderProvider = service('caseReader', (ref) => {
  const viewer = ref.watch(caseViewerProvider);
  const database = ref.watch(appDatabaseProvider);
  return async (id: string) => viewer && readCaseDetail(database, viewer, id);
});
