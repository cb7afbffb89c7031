/*
 * Lays out one sync issue in the same frame for every kind: a header with icon, title and badge,
 * then the explanation, optional details and the buttons. It holds no state and decides nothing,
 * so the calling cards supply finished texts and handlers.
 */
import type { ReactNode } from 'react';
import { Icon } from '#core/ui/icon.tsx';
import { Card } from '#core/ui/layout/card.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import styles from './issue-card.module.css';

interface IssueCardProps {
  /**
   * Path data for Icon, such as an mdi constant, not a name.
   */
  icon: string;
  title: string;
  badge: string;
  children: ReactNode;
  /** Details of the change. */
  about?: ReactNode;
  /** Buttons to settle it. */
  actions: ReactNode;
}

export function IssueCard({ icon, title, badge, children, about, actions }: IssueCardProps) {
  return (
    <Card>
      <header className={styles.header}>
        <span className={styles.icon}>
          <Icon path={icon} />
        </span>
        <h2 className={styles.title}>
          <UserText lines={2}>{title}</UserText>
        </h2>
        <span className={styles.badge}>{badge}</span>
      </header>
      <div className={styles.words}>{children}</div>
      {about && <div className={styles.about}>{about}</div>}
      <div className={styles.actions}>{actions}</div>
    </Card>
  );
}
