import { mdiCloudAlertOutline, mdiRefresh } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { couldNotLoadData, retry } from '#core/l10n/messages.ts';
import { StateView } from './state-view.tsx';

export interface LoadErrorViewProps {
  onRetry?: () => unknown;
  title?: string;
  /** What went wrong, where more is known. */
  detail?: string;
  icon?: string;
  compact?: boolean;
  retryTestId?: string;
  testId?: string;
}

/**
 * Data that could not be loaded, with another try.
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
