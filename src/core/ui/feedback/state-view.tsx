import { type Action, IntentButton } from '../actions/intent-button.tsx';
import { Icon } from '../icon.tsx';
import styles from './state-view.module.css';

export interface StateViewProps {
  icon: string;
  title: string;
  message?: string;
  action?: Action;
  actionVariant?: 'filled' | 'outline';
  /** A single row, for a section or panel. */
  compact?: boolean;
  testId?: string;
}

/**
 * Takes the place of missing content. There are special views for searches without results (`NoResultsView`), pages that the
 * member may not see (`AccessDeniedView`), and data that failed to load (`LoadErrorView`).
 *
 *     <StateView icon={mdiCellphone} title={t(texts.noRepairs)} action={{ label: t(texts.newRepair), onPress: create }} />
 */
export function StateView({
  icon,
  title,
  message,
  action,
  actionVariant = 'filled',
  compact = false,
  testId,
}: StateViewProps) {
  const Title = compact ? 'p' : 'h2';
  return (
    <div className={compact ? styles.compact : styles.full} role="status" data-testid={testId}>
      <Icon path={icon} size={compact ? 20 : 48} />
      <div className={styles.words}>
        <Title className={styles.title}>{title}</Title>
        {message && <p>{message}</p>}
      </div>
      {action && (
        <IntentButton {...action} variant={compact ? 'subtle' : actionVariant} size={compact ? 'm' : 'l'} />
      )}
    </div>
  );
}
