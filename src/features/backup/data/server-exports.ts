import { type ExportJob, exportsApiProvider } from '#core/export/exports-api.ts';
import { type LiveProvider, liveBy, useContainer, useWatch } from '#core/providers/index.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { useRepeat } from '#core/ui/timers/use-repeat.ts';

export type ExportJobs = LiveProvider<readonly ExportJob[]>;

/** The last backups that the server made of the whole shop. */
export const serverBackupsProvider: ExportJobs = liveBy('serverBackups', viewerProvider, [], (ref) =>
  ref.watch(exportsApiProvider).listBackups(),
);

/** The last other files that the member had made. */
export const serverExportsProvider: ExportJobs = liveBy('serverExports', viewerProvider, [], (ref) =>
  ref.watch(exportsApiProvider).listExports(),
);

const POLL_MS = 5_000;
/** Somebody may be about to reach the server again. */
const POLL_AFTER_FAILURE_MS = 15_000;

export const isUnderWay = ({ status }: ExportJob) => status === 'pending' || status === 'running';

/** Asks again for as long as the server works at one of them. */
export function useExportNews(provider: ExportJobs): void {
  const container = useContainer();
  const { status, data = [] } = useWatch(provider);
  const pause = status === 'error' ? POLL_AFTER_FAILURE_MS : POLL_MS;
  useRepeat(data.some(isUnderWay) ? pause : undefined, () => container.refresh(provider));
}
