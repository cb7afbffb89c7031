import { mayAll, type Permission } from '#core/auth/permissions.ts';
import type { Reader } from '#core/db/database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { ReportFilterKey, ReportFilters } from './filters.ts';
import type { ReportSection } from './sections.ts';

/** Who a report is for, and when. */
export interface ReportViewer extends Viewer {
  readonly may: ReadonlySet<Permission>;
  readonly now: number;
}

interface About {
  readonly title: Text;
  /** What it tells, in one line. */
  readonly description: Text;
  /** All of them are needed. */
  readonly needs: readonly Permission[];
  /** Without `period` it is a report of the present. */
  readonly filters: readonly ReportFilterKey[];
}

interface Declaration<T> extends About {
  /** Works the figures out. What a member may not see is left out: `undefined` in the rows. */
  readonly read: (read: Reader, viewer: ReportViewer, filters: ReportFilters) => Promise<T>;
  /** How they are laid out, on the screen and in files. No section stands for a report without figures. */
  readonly layout: (figures: T) => readonly ReportSection[];
}

export interface Report extends About {
  load(read: Reader, viewer: ReportViewer, filters: ReportFilters): Promise<readonly ReportSection[]>;
}

/**
 * Declares a report: its figures, and where they stand.
 *
 *     export const topProblemsReport = report({
 *       title: text('Pannes et modèles fréquents', …),
 *       description: text('Pannes signalées et modèles les plus reçus, …', …),
 *       needs: ['reports.view'],
 *       filters: ['period', 'branchId', 'categoryId'],
 *       read: readTopProblems, // (read, viewer, filters) => Promise<TopProblems>
 *       layout: ({ problems }) => [table(problems, problemColumns, { name: 'problems', bars: 'count' })],
 *     });
 */
export function report<T>({ read, layout, ...about }: Declaration<T>): Report {
  return {
    ...about,
    load: async (reader, viewer, filters) =>
      layout(await read(withoutSample(reader), viewer, ownOf(viewer, filters))),
  };
}

/** Who sees their own repairs alone reads of their own work in them: somebody else may have repaired them before. */
function ownOf({ seesRepairs, userId }: ReportViewer, filters: ReportFilters): ReportFilters {
  return seesRepairs === 'own' ? { ...filters, technicianId: userId } : filters;
}

export function mayRead({ needs }: About, may: ReadonlySet<Permission>): boolean {
  return mayAll(may, needs);
}
