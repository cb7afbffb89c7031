import type { ReactNode } from 'react';
import { useFormFactor } from '../layout/form-factor.ts';
import styles from './form-body.module.css';

/** The greatest width of a form's page: easy to read, or with room for two fields in a row. */
export const formWidths = { 1: 640, 2: 960 };

interface FormBodyProps {
  /** Two fields in a row, on desktop widths. */
  columns?: 1 | 2 | undefined;
  children: ReactNode;
}

/**
 * The sections of a form.
 *
 *     <Page title={t(taxes)} maxWidth={formWidths[1]}><FormBody>…</FormBody></Page>
 */
export function FormBody({ columns = 1, children }: FormBodyProps) {
  const isDesktop = useFormFactor() === 'desktop';
  return (
    <div className={styles.body} style={{ '--form-columns': isDesktop ? columns : 1 }}>
      {children}
    </div>
  );
}
