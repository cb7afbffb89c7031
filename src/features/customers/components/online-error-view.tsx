/*
 * Sorts a failed request into three cases and shows a view for each: the server is out of reach,
 * the server refuses with status 403, or anything else. Only the last one uses the caller's title
 * and the text of the error.
 */
import { mdiCloudOffOutline } from '@mdi/js';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { useErrorText } from '#core/l10n/error-text.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { needsInternet } from '../texts.ts';

const connectionRequired = text('Connexion requise', 'Connection required', 'الاتصال مطلوب');

interface OnlineErrorViewProps {
  error: unknown;
  title: string;
  onRetry: () => void;
}

/** Why something that only the server knows does not show. */
export function OnlineErrorView({ error, title, onRetry }: OnlineErrorViewProps) {
  const t = useText();
  const errorText = useErrorText();
  // The title names the missing connection instead of what failed to load, since that is what the
  // member can do something about.
  if (isOutOfReach(error)) {
    return (
      <LoadErrorView
        icon={mdiCloudOffOutline}
        title={t(connectionRequired)}
        detail={t(needsInternet)}
        onRetry={onRetry}
        testId="customer-offline"
      />
    );
  }
  // No onRetry is passed: the same member would be refused again.
  if (error instanceof ApiError && error.status === 403) {
    return <AccessDeniedView testId="customer-forbidden" />;
  }
  return (
    <LoadErrorView title={title} detail={errorText(error)} onRetry={onRetry} testId="customer-online-error" />
  );
}
