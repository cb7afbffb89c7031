import type { ReactNode } from 'react';
import { useFormFactor } from '../layout/form-factor.ts';
import styles from './form-body.module.css';

export interface FormWidth {
  /** Two fields in a row, on desktop widths; the form is 960 px wide then. */
  columns?: 1 | 2 | undefined;
  /** Of a form in one column, in pixels. */
  maxWidth?: number | undefined;
}

/** The sections of a form, no wider than is good to read. */
export function FormBody({ columns, maxWidth = 640, children }: FormWidth & { children: ReactNode }) {
  const width = useFormWidth({ columns, maxWidth });
  return (
    <div className={styles.body} style={{ '--form-columns': width.columns, maxWidth: width.maxWidth }}>
      {children}
    </div>
  );
}

export function useFormWidth({ columns, maxWidth }: FormWidth): FormWidth {
  const isDesktop = useFormFactor() === 'desktop';
  return columns === 2 && isDesktop ? { columns, maxWidth: 960 } : { columns: 1, maxWidth };
}
