/*
 * Shows a badge for the cash register, open or closed, that follows the watched list of open
 * sessions.
 */
import { mdiLockOpenVariantOutline, mdiLockOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { openCashSessionsProvider } from '#features/cash-register/data/index.ts';
import * as texts from './texts.ts';

/** Says whether a cash session is open. */
export function RegisterState() {
  const t = useText();
  // One open session is enough. An empty list and data that has not arrived yet both count as
  // closed.
  const isOpen = Boolean(useWatch(openCashSessionsProvider).data?.length);
  return (
    <StatusBadge
      tone={isOpen ? 'completed' : 'pending'}
      label={t(isOpen ? texts.registerOpen : texts.registerClosed)}
      icon={isOpen ? mdiLockOpenVariantOutline : mdiLockOutline}
      testId="pos-cash-chip"
    />
  );
}
