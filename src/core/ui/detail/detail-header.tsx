import type { ReactNode } from 'react';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { Settling } from '../actions/settling.tsx';
import { FactLine } from '../figures/fact-line.tsx';
import { ActionButton } from '../page/action-button.tsx';
import { BackButton } from '../page/back-button.tsx';
import { OverflowMenu } from '../page/overflow-menu.tsx';
import type { PageAction } from '../page/page-action.ts';
import { type Breadcrumb, Breadcrumbs } from './breadcrumbs.tsx';
import styles from './detail-header.module.css';

export interface DetailHeaderProps {
  title: string;
  /** The way to the record, on wide screens. */
  breadcrumbs?: readonly Breadcrumb[];
  /** Badges that tell how it is, the most important first. */
  chips?: ReactNode;
  /** What else is known of it, beside each other. What is empty is left out. */
  facts?: readonly (string | false | null | undefined)[];
  headerFooter?: ReactNode;
  nextStep?: PageAction | undefined;
  actions?: readonly PageAction[];
  overflow?: readonly PageAction[];
}

/** What stands above a record: what it is, how it is, and what can be done with it. */
export function DetailHeader(props: DetailHeaderProps) {
  const { title, breadcrumbs = [], nextStep, actions = [], overflow = [] } = props;
  const navigator = useNavigator();
  return (
    <header className={styles.header} data-testid="tvx_detail.header">
      <div className={styles.top}>
        <div className={styles.heading}>
          {navigator.canPop && <BackButton onPress={navigator.back} />}
          {breadcrumbs.length > 0 && <Breadcrumbs way={breadcrumbs} />}
          <h1 className={styles.title} data-testid="tvx_detail.breadcrumbs.current">
            {title}
          </h1>
        </div>
        {nextStep && (
          <Settling meaning={nextStep.label}>
            <ActionButton action={nextStep} variant="filled" size="m" testId="tvx_detail.next_step" />
          </Settling>
        )}
      </div>
      <div className={styles.actions}>
        {actions.map((action) => (
          <ActionButton key={action.label} action={action} size="m" />
        ))}
        {overflow.length > 0 && <OverflowMenu actions={overflow} />}
      </div>
      <State {...props} />
    </header>
  );
}

/** The header below a phone's bar, which has the title and the actions already. Nothing where nothing is left. */
export function PhoneDetailHeader(props: DetailHeaderProps) {
  if (!props.chips && !props.facts?.some(Boolean) && !props.headerFooter) return null;
  return (
    <header className={styles.header} data-testid="tvx_detail.header">
      <State {...props} />
    </header>
  );
}

function State({ chips, facts = [], headerFooter }: DetailHeaderProps) {
  const known = facts.flatMap((fact) => fact || []);
  return (
    <>
      {chips && <div className={styles.chips}>{chips}</div>}
      {known.length > 0 && (
        <div className={styles.facts}>
          <FactLine>{joinFacts(known)}</FactLine>
        </div>
      )}
      {headerFooter}
    </>
  );
}
