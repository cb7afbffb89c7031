import { mdiCloudAlertOutline, mdiRefresh } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { couldNotLoadData, retry } from '#core/l10n/messages.ts';
import { StateView } from './state-view.tsx';

export interface LoadErrorViewProps {
  onRetry?: () => unknown;
  title?: string;
  /** More about the error, if it is known. */
  detail?: string;
  icon?: string;
  compact?: boolean;
  retryTestId?: string;
  testId?: string;
}

/**
 * An error message for data that could not be loaded, with a button to try again.
 *
 *     <LoadErrorView detail={errorText(cases.error)} onRetry={() => container.refresh(casesProvider)} />
 */
export function LoadErrorView({
  onRetry,
  title,
  detail,
  icon = mdiCloudAlertOutline,
  retryTestId,
  ...view
}: LoadErrorViewProps) {
  const t = useText();
  return (
    <StateView
      {...view}
      icon={icon}
      title={title ?? t(couldNotLoadData)}
      message={detail}
      action={onRetry && { label: t(retry), icon: mdiRefresh, onPress: onRetry, testId: retryTestId }}
      actionVariant="outline"
    />
  );
}
