import { type ExportJob, exportsApiProvider } from '#core/export/exports-api.ts';
import { type LiveProvider, liveBy } from '#core/providers/index.ts';
import { viewerProvider } from '#core/shop/viewer.ts';

export type ExportJobs = LiveProvider<readonly ExportJob[]>;

/** The latest backups that the server has made of the shop. */
export const serverBackupsProvider: ExportJobs = liveBy('serverBackups', viewerProvider, [], (ref) =>
  ref.watch(exportsApiProvider).listBackups(),
);

/** The latest other files that the server has made for this member. */
export const serverExportsProvider: ExportJobs = liveBy('serverExports', viewerProvider, [], (ref) =>
  ref.watch(exportsApiProvider).listExports(),
);

export const isUnderWay = ({ status }: ExportJob) => status === 'pending' || status === 'running';
