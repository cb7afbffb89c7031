import { service } from '#core/providers/index.ts';
import { type CaseViewer, caseViewerProvider } from '#core/shop/case-viewer.ts';
import { seesCostsProvider } from '../catalogue/part-viewer.ts';

/** Who looks at what became of a part: some may see neither what it cost nor the repairs of others. */
export interface HistoryViewer extends CaseViewer {
  readonly seesCosts: boolean;
}

export const historyViewerProvider = service('partHistoryViewer', (ref): HistoryViewer | undefined => {
  const viewer = ref.watch(caseViewerProvider);
  return viewer && { ...viewer, seesCosts: ref.watch(seesCostsProvider) };
});
