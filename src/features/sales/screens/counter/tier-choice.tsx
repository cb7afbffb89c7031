/*
 * Shows the cart's price tier as a row of segments and writes the chosen one back through
 * `change`, which applies `setTier` to the cart. Without `mayUsePriceTiers`, the segments other
 * than retail are locked, and the tooltip gives the reason instead of the key.
 */
import { mdiLockOutline } from '@mdi/js';
import { priceTierLetters, priceTiers } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Tooltip } from '#core/ui/feedback/tooltip.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { useWidth } from '#core/ui/layout/form-factor.ts';
import { setTier } from '../../data/cart/cart.ts';
import { cartRulesProvider } from '../../data/cart/cart-provider.ts';
import * as texts from './texts.ts';
import { useCart } from './use-cart.ts';

/** Chooses the price tier: retail, or a lower one for those who buy many. */
export function TierChoice() {
  const t = useText();
  const [{ tier }, change] = useCart();
  const { mayUsePriceTiers } = useWatch(cartRulesProvider);
  // At 1100 and above the segments carry the full tier names; at 1099 they already fall back to
  // the letters.
  const hasRoom = useWidth() >= 1100;
  return (
    <Tooltip text={mayUsePriceTiers ? 'F4' : t(texts.tiersNeedPermission)}>
      <div>
        <SegmentedChoice
          label={t(texts.priceTier)}
          value={tier}
          onChange={(chosen) => change(setTier, chosen)}
          options={priceTiers.all.map((offered) => {
            // Retail is exempt, so a cart on another tier can still be set back without the
            // permission.
            const isLocked = offered !== 'retail' && !mayUsePriceTiers;
            return {
              value: offered,
              label: hasRoom ? t(priceTiers.labels[offered]) : priceTierLetters[offered],
              disabled: isLocked,
              testId: `pos-tier-${offered}`,
              ...(isLocked && { icon: mdiLockOutline }),
            };
          })}
          testId="pos-tier"
        />
      </div>
    </Tooltip>
  );
}
