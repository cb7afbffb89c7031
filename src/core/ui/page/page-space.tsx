import { createContext, type ReactNode, useContext } from 'react';
import { useFormFactor, WidthContext } from '../layout/form-factor.ts';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import styles from './page-space.module.css';

/** Set inside a page: a page in there is a part of it, with a plain head and nothing of the shell. */
export const InsidePage = createContext(false);

interface PageSpaceProps {
  title: string;
  testId?: string | undefined;
  children: ReactNode;
}

/** The room that a page gets. Everything in it follows its width. */
export function PageSpace({ title, testId, children }: PageSpaceProps) {
  const [measure, width] = useMeasuredWidth();
  return (
    <section ref={measure} className={styles.page} aria-label={title} data-testid={testId}>
      <WidthContext value={width}>{children}</WidthContext>
    </section>
  );
}

/** Whether the page in this space has the bar of a phone, rather than a head. */
export function useHasAppBar(): boolean {
  const isPart = useContext(InsidePage);
  return useFormFactor() === 'phone' && !isPart;
}
