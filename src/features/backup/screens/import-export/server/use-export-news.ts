import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useRepeat } from '#core/ui/timers/use-repeat.ts';
import { type ExportJobs, isUnderWay } from '../../../data/server-exports.ts';

const POLL_MS = 5_000;
/** Somebody may be about to reach the server again. */
const POLL_AFTER_FAILURE_MS = 15_000;

/** Asks again for as long as the server works at one of them. */
export function useExportNews(provider: ExportJobs): void {
  const container = useContainer();
  const { status, data = [] } = useWatch(provider);
  const pause = status === 'error' ? POLL_AFTER_FAILURE_MS : POLL_MS;
  useRepeat(data.some(isUnderWay) ? pause : undefined, () => container.refresh(provider));
}
