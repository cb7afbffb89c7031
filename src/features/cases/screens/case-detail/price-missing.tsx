import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { lacksOnlyPrice } from '../../data/workflow/save-diagnosis.ts';
import { priceMissing, priceMissingForOthers } from './texts.ts';

/** Says that all devices are diagnosed but a price is missing, and who has to set it. */
export function PriceMissing({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const isOwnTurn = useWatch(currentPermissionsProvider).has('cases.set_price');
  if (!lacksOnlyPrice(detail)) return null;
  return <Banner message={t(isOwnTurn ? priceMissing : priceMissingForOthers)} testId="case-price-missing" />;
}
