import { mdiCloudOffOutline } from '@mdi/js';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { useText } from '#core/l10n/language.ts';
import { connectionRequired } from '#core/l10n/messages.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { AccessDeniedView } from './access-denied-view.tsx';
import { LoadErrorView } from './load-error-view.tsx';

interface OnlineErrorViewProps {
  error: unknown;
  /** The message for failures other than a missing connection. */
  title: string;
  /** Why this needs a connection. */
  offline: string;
  onRetry: () => unknown;
  /** The beginning of the test ids: `staff` gives `staff-offline`, `staff-forbidden`, `staff-load-error`. */
  name: string;
  failedTestId?: string;
}

/**
 * The reason why data that only the server has cannot be shown.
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
