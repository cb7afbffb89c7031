import type { ReactNode } from 'react';
import styles from './list-and-foot.module.css';

interface ListAndFootProps {
  foot: ReactNode;
  /** The rows. */
  children: ReactNode;
}

/**
 * A list above what belongs to it, such as a cart above its payment. Each scrolls by itself. Where the height is too small for
 * both, they scroll together.
 *
 *     <ListAndFoot foot={<Payment />}>{lines.map((line) => <CartLineRow … />)}</ListAndFoot>
 */
export function ListAndFoot({ foot, children }: ListAndFootProps) {
  return (
    <div className={styles.frame}>
      <div className={styles.both}>
        <div className={styles.list}>{children}</div>
        <div className={styles.foot}>{foot}</div>
      </div>
    </div>
  );
}
