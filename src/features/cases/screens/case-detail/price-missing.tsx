import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { lacksLateDiagnosis, lacksOnlyPrice } from '../../data/workflow/save-diagnosis.ts';
import { deviceNotDiagnosed, priceMissing, priceMissingForOthers } from './texts.ts';

/** Says what is missing before the customer can be asked, although the others are diagnosed, and who has to add it. */
export function PriceMissing({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const isOwnTurn = useWatch(currentPermissionsProvider).has('cases.set_price');
  const missing = lacksLateDiagnosis(detail)
    ? deviceNotDiagnosed
    : lacksOnlyPrice(detail) && (isOwnTurn ? priceMissing : priceMissingForOthers);
  return missing && <Banner message={t(missing)} testId="case-price-missing" />;
}
