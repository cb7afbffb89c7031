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
  /** Shown if everything was loaded, but the data do not exist. */
  missing?: ReactNode;
}

/**
 * Takes the place of data: grey shapes while they load, or another try after a failure.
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
