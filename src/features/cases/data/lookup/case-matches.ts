import { appDatabaseProvider } from '#core/db/app-database.ts';
import { family, liveBy } from '#core/providers/index.ts';
import { caseViewerProvider } from '../case-lists.ts';
import { searchCases } from './find-cases.ts';

/**
 * The repairs that somebody means by what they type. Each text has an answer of its own, so a late one never takes the
 * place of a newer.
 */
export const caseMatchesProvider = family((search: string) =>
  liveBy('caseMatches', caseViewerProvider, [], (ref, viewer) =>
    ref.watch(appDatabaseProvider).watch((read) => searchCases(read, viewer, search)),
  ),
);
