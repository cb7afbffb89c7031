import { itemDecisions } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { devicePrice } from '#core/money/device-price.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { decisionTones } from './decision-tones.ts';

/** What was decided about a device, and at which price. Nobody pays for a repair that is impossible. */
export function DeviceDecision({ device }: { device: CaseDevice }) {
  const t = useText();
  const { decision } = device;
  const price = decision === 'not_repairable' ? null : devicePrice(device);
  return (
    <>
      <StatusBadge tone={decisionTones[decision]} label={t(itemDecisions.labels[decision])} />
      {price !== null && <MoneyText amount={price} />}
    </>
  );
}
