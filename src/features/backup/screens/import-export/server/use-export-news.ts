import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useRepeat } from '#core/ui/timers/use-repeat.ts';
import { type ExportJobs, isUnderWay } from '../../../data/server-exports.ts';

const POLL_MS = 5_000;
/** After an error, the server is asked again after this time. */
const POLL_AFTER_FAILURE_MS = 15_000;

/** Refreshes the list while the server is still making one of the files. */
export function useExportNews(provider: ExportJobs): void {
  const container = useContainer();
  const { status, data = [] } = useWatch(provider);
  const pause = status === 'error' ? POLL_AFTER_FAILURE_MS : POLL_MS;
  useRepeat(data.some(isUnderWay) ? pause : undefined, () => container.refresh(provider));
}
