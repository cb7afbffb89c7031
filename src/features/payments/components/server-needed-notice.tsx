/*
 * Shows a warning banner, in the reader's language, that names the money actions which cannot be
 * done offline. It does not look at the connection itself, so whoever renders it decides when it
 * appears.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';

export const needsConnection = text(
  'Hors ligne : remboursements, contre-passations, abandons de créance et paiements client demandent une connexion.',
  'Offline: refunds, reversals, write-offs and customer payments need a connection.',
  'غير متصل: الاسترجاع والإلغاء بقيد عكسي وشطب الدين ودفعات الزبون تتطلب اتصالًا بالإنترنت.',
);

/** Says that money can only be given back with a connection. */
export function ServerNeededNotice({ testId }: { testId?: string }) {
  const t = useText();
  return <Banner tone="warning" icon={mdiCloudOffOutline} message={t(needsConnection)} testId={testId} />;
}
