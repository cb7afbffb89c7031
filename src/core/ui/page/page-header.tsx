import type { ReactNode } from 'react';
import { useFormFactor } from '../layout/form-factor.ts';
import { ActionButton } from './action-button.tsx';
import { BackButton } from './back-button.tsx';
import { CountPill } from './count-pill.tsx';
import { OverflowMenu } from './overflow-menu.tsx';
import type { PageAction } from './page-action.ts';
import styles from './page-header.module.css';

export interface PageBar {
  title: string;
  shortTitle?: string | undefined;
  count?: number | undefined;
  actions: readonly PageAction[];
  overflow: readonly PageAction[];
  onBack?: (() => unknown) | undefined;
}

interface PageHeaderProps extends PageBar {
  primary?: PageAction | undefined;
  extra?: ReactNode;
  /** Something of the shell or the surrounding page is above it already. */
  compact: boolean;
  /** The page is part of another one. */
  part: boolean;
}

/** The header of a page on tablets and desktops. */
export function PageHeader(props: PageHeaderProps) {
  const { title, count, primary, extra, onBack } = props;
  const { actions, overflow } = useFolded(props);
  const className = [
    styles.header,
    props.compact && styles.compact,
    onBack && styles.withBack,
    (onBack || props.part) && styles.subPage,
  ];
  return (
    <header className={className.filter(Boolean).join(' ')} data-testid="tvx_page.header">
      <div className={styles.heading}>
        {onBack && <BackButton onPress={onBack} />}
        <h1 dir="auto" className={styles.title}>
          {title}
        </h1>
        {count !== undefined && <CountPill count={count} />}
      </div>
      {extra && <div className={styles.extra}>{extra}</div>}
      <div className={styles.actions}>
        {actions.map((action) => (
          <ActionButton key={action.label} action={action} size="m" />
        ))}
        {overflow.length > 0 && <OverflowMenu actions={overflow} />}
        {primary && <ActionButton action={primary} variant="filled" size="m" testId="tvx_page.primary" />}
      </div>
    </header>
  );
}

/** On a tablet, the last of several actions joins the menu if there is one, so that the buttons fit into one line. */
function useFolded({ actions, overflow }: PageBar): Pick<PageBar, 'actions' | 'overflow'> {
  const isWide = useFormFactor() === 'desktop';
  if (isWide || actions.length < 2 || overflow.length === 0) return { actions, overflow };
  return { actions: actions.slice(0, -1), overflow: [...actions.slice(-1), ...overflow] };
}
