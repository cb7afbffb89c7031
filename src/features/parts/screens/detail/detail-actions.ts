import { mdiPlusMinusVariant } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { adjustStock } from '../../texts.ts';
import { askForAdjustment } from '../adjust/adjust-stock-dialog.tsx';

/** What this member can do with the part that is shown. */
export function useDetailActions(part: PartSummary): { actions: readonly PageAction[] } {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const actions: PageAction[] = [];
  if (part.trackStock && permissions.has('stock.adjust')) {
    actions.push({
      label: t(adjustStock),
      icon: mdiPlusMinusVariant,
      pinned: true,
      onPress: () => askForAdjustment(container, part),
      testId: 'part-adjust',
    });
  }
  return { actions };
}
