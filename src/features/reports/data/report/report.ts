import { mayAll, mayAny, type Permission } from '#core/auth/permissions.ts';
import type { Reader } from '#core/db/database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { ReportFilterKey, ReportFilters } from './filters.ts';
import type { ReportSection } from './sections.ts';

/** The member who reads a report, with their permissions and the time. */
export interface ReportViewer extends Viewer {
  readonly may: ReadonlySet<Permission>;
  readonly now: number;
}

interface About {
  readonly title: Text;
  /** What the report is about, in one line. */
  readonly description: Text;
  /** All of these are required. */
  readonly needs: readonly Permission[];
  /** Its figures do not depend on which repairs a member sees. */
  readonly isAboutParts?: true;
  /** A report without `period` shows the present state. */
  readonly filters: readonly ReportFilterKey[];
}

interface Declaration<T> extends About {
  /** Calculates the figures. Values that the member may not see must be `undefined`. */
  readonly read: (read: Reader, viewer: ReportViewer, filters: ReportFilters) => Promise<T>;
  /** Arranges the figures for the screen and for files. Empty if there is nothing to show. */
  readonly layout: (figures: T) => readonly ReportSection[];
}

export interface Report extends About {
  load(read: Reader, viewer: ReportViewer, filters: ReportFilters): Promise<readonly ReportSection[]>;
}

/**
 * Declares a report with its figures and their layout.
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

/**
 * Members who only see their own repairs get figures on their own work. Somebody else may have repaired the same device
 * before.
 */
function ownOf({ seesRepairs, userId }: ReportViewer, filters: ReportFilters): ReportFilters {
  return seesRepairs === 'own' ? { ...filters, technicianId: userId } : filters;
}

/** Whoever sees no repairs would read that nothing was repaired, collected or owed. */
export function mayRead({ needs, isAboutParts }: About, may: ReadonlySet<Permission>): boolean {
  return mayAll(may, needs) && (isAboutParts || mayAny(may, ['cases.view_all', 'cases.view_assigned']));
}
