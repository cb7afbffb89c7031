/*
 * Lays out a page with an icon, a heading and the content that the caller passes in, and uses the
 * heading as the document title too.
 */
import { mdiCellphoneRemove } from '@mdi/js';
import type { ReactNode } from 'react';
import { Icon } from '#core/ui/icon.tsx';
import { useDocumentTitle } from '#core/ui/page/use-document-title.ts';
import styles from './blocked-page.module.css';

export function BlockedPage({
  title,
  children,
  testId,
}: {
  title: string;
  children: ReactNode;
  /**
   * If undefined, React leaves the attribute out.
   */
  testId?: string;
}) {
  useDocumentTitle(title);
  return (
    <main className={styles.page} data-testid={testId}>
      <div className={styles.column}>
        <Icon path={mdiCellphoneRemove} size={64} />
        <h1 className={styles.title}>{title}</h1>
        {children}
      </div>
    </main>
  );
}
