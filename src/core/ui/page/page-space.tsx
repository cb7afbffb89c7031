import { createContext, type ReactNode, useCallback, useContext } from 'react';
import { useFormFactor, WidthContext } from '../layout/form-factor.ts';
import { rem } from '../layout/text-size.ts';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import styles from './page-space.module.css';
import { ShellContext } from './shell.ts';
import { useDocumentTitle } from './use-document-title.ts';
import { useKeptFocus } from './use-kept-focus.ts';

/** True within a page. A page in there is part of it: it has a simple header, and nothing of the shell. */
export const InsidePage = createContext(false);

/** True within the page that is the document's main content. */
const WithinMain = createContext(false);

interface PageSpaceProps {
  title: string;
  /** The greatest width of the content, in pixels. */
  maxWidth?: number | undefined;
  /** Goes around another page, which names both. */
  isFrame?: boolean;
  testId?: string | undefined;
  children: ReactNode;
}

/** The area of a page. Everything in it adapts to its width. */
export function PageSpace({ title, maxWidth, isFrame = false, testId, children }: PageSpaceProps) {
  const [measure, width] = useMeasuredWidth();
  const keepFocus = useKeptFocus();
  const isAlone = useContext(ShellContext) === undefined;
  const isMain = !useContext(WithinMain) && !isFrame;
  useDocumentTitle(isMain ? title : undefined);
  const Area = isFrame ? 'div' : isMain ? 'main' : 'section';
  const shown = useCallback(
    (page: HTMLElement | null) => {
      const ends = [measure(page), keepFocus(page)];
      return () => {
        for (const end of ends) end?.();
      };
    },
    [measure, keepFocus],
  );
  return (
    <Area
      ref={shown}
      tabIndex={-1}
      data-page
      className={isAlone ? `${styles.page} ${styles.alone}` : styles.page}
      style={maxWidth === undefined ? undefined : { '--page-column': rem(maxWidth) }}
      aria-label={isFrame ? undefined : title}
      data-testid={testId}
    >
      <WithinMain value={!isFrame}>
        <WidthContext value={width}>{children}</WidthContext>
      </WithinMain>
    </Area>
  );
}

/** Whether the page has a phone's bar, rather than a header. */
export function useHasAppBar(): boolean {
  const isPart = useContext(InsidePage);
  return useFormFactor() === 'phone' && !isPart;
}
