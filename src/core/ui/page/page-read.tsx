import { createContext, type ReactNode, useContext } from 'react';
import type { LiveProvider } from '#core/providers/index.ts';
import { useReadAhead } from '#core/providers/react.tsx';

const PageReadContext = createContext(true);

/** Surrounds a page that is opened, with all that it `reads`. */
export function PageRead({
  reads,
  children,
}: {
  reads: readonly LiveProvider<unknown>[];
  children: ReactNode;
}) {
  return <PageReadContext value={useReadAhead(...reads)}>{children}</PageReadContext>;
}

/**
 * Whether all that the page `reads` is there. Until then it shows grey shapes: what arrives piece by piece pushes away what
 * somebody is about to touch.
 *
 *     const isRead = useIsPageRead();
 *     if (!isRead) return <Skeleton variant="cards" count={6} />;
 */
export const useIsPageRead = () => useContext(PageReadContext);
