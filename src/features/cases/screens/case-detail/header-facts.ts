import { inOwnDirection, isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { branchNamed } from '#core/l10n/words.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import * as texts from './texts.ts';

/** Under which number a repair was known before, when it came in, when it is promised, who works on it, and where. */
export function useHeaderFacts({ summary, branchName, legacyReference }: CaseDetail): (string | false)[] {
  const t = useText();
  const format = useFormats();
  const { receivedAt, promisedAt, technicianName } = summary;
  return [
    legacyReference !== null && t(texts.formerNumber, { number: isolate(legacyReference) }),
    t(texts.received, { date: format.date(receivedAt) }),
    promisedAt !== null && t(texts.promised, { date: format.date(promisedAt) }),
    technicianName ? t(texts.technician, { name: inOwnDirection(technicianName) }) : t(texts.noTechnician),
    branchName !== null && t(branchNamed, { name: inOwnDirection(branchName) }),
  ];
}
