import { caseQueryBy } from '#core/shop/case-viewer.ts';
import { searchCases } from './find-cases.ts';

/**
 * The repairs that somebody means by what they type. Each text has an answer of its own, so a late one never takes the
 * place of a newer.
 */
export const caseMatchesProvider = caseQueryBy('caseMatches', [], searchCases);
