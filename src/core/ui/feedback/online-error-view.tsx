import { mdiCloudOffOutline } from '@mdi/js';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { AccessDeniedView } from './access-denied-view.tsx';
import { LoadErrorView } from './load-error-view.tsx';

const connectionRequired = text('Connexion requise', 'Connection required', 'الاتصال مطلوب');

interface OnlineErrorViewProps {
  error: unknown;
  /** Said of a failure that is not the connection's. */
  title: string;
  /** Why it takes a connection. */
  offline: string;
  onRetry: () => unknown;
  /** What the views are known by: `staff` gives `staff-offline`, `staff-forbidden`, `staff-load-error`. */
  name: string;
  failedTestId?: string;
}

/**
 * Why something that only the server knows does not show.
 *
 *     <OnlineErrorView error={team.error} title={t(texts.loadFailed)} offline={t(texts.needsServer)} name="staff" onRetry={…} />
 */
export function OnlineErrorView(props: OnlineErrorViewProps) {
  const { error, title, offline, onRetry, name, failedTestId = `${name}-load-error` } = props;
  const t = useText();
  const errorText = useErrorText();
  if (isOutOfReach(error)) {
    return (
      <LoadErrorView
        icon={mdiCloudOffOutline}
        title={t(connectionRequired)}
        detail={offline}
        onRetry={onRetry}
        retryTestId={`${name}-offline-retry`}
        testId={`${name}-offline`}
      />
    );
  }
  if (error instanceof ApiError && error.status === 403) {
    return <AccessDeniedView testId={`${name}-forbidden`} />;
  }
  return (
    <LoadErrorView
      title={title}
      detail={errorText(error)}
      onRetry={onRetry}
      retryTestId={`${name}-load-retry`}
      testId={failedTestId}
    />
  );
}
