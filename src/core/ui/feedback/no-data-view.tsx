import type { ReactNode } from 'react';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { LoadErrorView, type LoadErrorViewProps } from './load-error-view.tsx';
import { Skeleton, type SkeletonProps } from './skeleton.tsx';
import { UnlessArriving } from './unless-arriving.tsx';

interface NoDataViewProps {
  of: LiveProvider<unknown>;
  skeleton: SkeletonProps;
  failed?: Omit<LoadErrorViewProps, 'onRetry'>;
  /** Where all is loaded and there is nothing. */
  missing?: ReactNode;
}

/**
 * Stands where data will show: grey shapes while they load, another try where that failed.
 *
 *     const notes = useWatch(notesProvider).data;
 *     if (!notes) return <NoDataView of={notesProvider} skeleton={{ variant: 'list', count: 2 }} />;
 */
export function NoDataView({ of, skeleton, failed, missing }: NoDataViewProps) {
  const container = useContainer();
  const { status } = useWatch(of);
  if (status === 'loading') return <Skeleton padding={0} {...skeleton} />;
  if (status === 'error') return <LoadErrorView {...failed} onRetry={() => container.refresh(of)} />;
  return missing && <UnlessArriving>{missing}</UnlessArriving>;
}
