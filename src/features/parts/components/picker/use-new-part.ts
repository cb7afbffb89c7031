import { mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { Action } from '#core/ui/actions/intent-button.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { askForNewPart } from '../../screens/editor/new-part-dialog.tsx';
import { newPart } from '../../texts.ts';

interface NewPartOptions {
  /** The text or code that nothing was found for. */
  readonly searched?: string | undefined;
  /** Whether its first pieces are booked by what it is made for, as those of a delivery are. */
  readonly isDelivered?: boolean;
  readonly onMade?: (part: PartSummary) => unknown;
  readonly testId: string;
}

/**
 * Adds a part to the catalogue from where it is missing, and goes on with it there. Undefined for members who may not.
 *
 *     const add = useNewPart({ searched: search, onMade: pick, testId: 'picker-new' });
 *     {add && <IntentButton {...add} variant="outline" />}
 */
export function useNewPart({
  searched = '',
  isDelivered = false,
  onMade,
  testId,
}: NewPartOptions): Action | undefined {
  const t = useText();
  const container = useContainer();
  if (!useWatch(currentPermissionsProvider).has('parts.manage')) return undefined;
  return {
    label: t(newPart),
    icon: mdiPlus,
    async onPress() {
      const part = await askForNewPart(container, searched, isDelivered);
      if (part) onMade?.(part);
    },
    testId,
  };
}
