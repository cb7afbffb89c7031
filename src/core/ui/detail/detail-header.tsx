import type { ReactNode } from 'react';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { FactLine } from '../figures/fact-line.tsx';
import { ActionButton } from '../page/action-button.tsx';
import { BackButton } from '../page/back-button.tsx';
import { isTooLongForBar } from '../page/bar-room.ts';
import { OverflowMenu } from '../page/overflow-menu.tsx';
import type { PageAction } from '../page/page-action.ts';
import { type Breadcrumb, Breadcrumbs } from './breadcrumbs.tsx';
import styles from './detail-header.module.css';

export interface DetailHeaderProps {
  title: string;
  /** What people know the record by, if its title is a number: the customer and their device. The number is then small. */
  lead?: string;
  /** The path to the record, on wide screens. */
  breadcrumbs?: readonly Breadcrumb[];
  /** Badges for the record's state, the most important first. */
  chips?: ReactNode;
  /** Other facts about the record, side by side. Empty ones are left out. */
  facts?: readonly (string | false | null | undefined)[];
  headerFooter?: ReactNode;
  nextStep?: PageAction | undefined;
  actions?: readonly PageAction[];
  overflow?: readonly PageAction[];
}

/** The header of a record: its title, its state, and its actions. */
export function DetailHeader(props: DetailHeaderProps) {
  const { title, lead, breadcrumbs = [], chips, nextStep, actions = [], overflow = [], ...state } = props;
  const navigator = useNavigator();
  return (
    <header className={styles.header} data-testid="tvx_detail.header">
      <div className={styles.top}>
        <div className={styles.heading}>
          {navigator.canPop && <BackButton onPress={navigator.back} />}
          {breadcrumbs.length > 0 && <Breadcrumbs way={breadcrumbs} />}
          {lead ? (
            <bdi data-testid="tvx_detail.breadcrumbs.current">{title}</bdi>
          ) : (
            <h1 dir="auto" className={styles.title} data-testid="tvx_detail.breadcrumbs.current">
              {title}
            </h1>
          )}
        </div>
        {nextStep && (
          <ActionButton action={nextStep} variant="filled" size="m" isGrave testId="tvx_detail.next_step" />
        )}
      </div>
      {(lead || chips) && (
        <div className={styles.lead}>
          {lead && <h1 className={styles.title}>{lead}</h1>}
          {chips && <div className={styles.chips}>{chips}</div>}
        </div>
      )}
      <div className={styles.actions}>
        {actions.map((action) => (
          <ActionButton key={action.label} action={action} size="m" />
        ))}
        {overflow.length > 0 && <OverflowMenu actions={overflow} />}
      </div>
      <State {...state} />
    </header>
  );
}

/** The rest of the header on a phone, whose bar has the actions, and the title unless it is long. Not shown if nothing is left. */
export function PhoneDetailHeader(props: DetailHeaderProps) {
  const { title, lead, chips, facts, headerFooter } = props;
  const isLong = isTooLongForBar(title);
  if (!isLong && !lead && !chips && !facts?.some(Boolean) && !headerFooter) return null;
  return (
    <header className={styles.header} data-testid="tvx_detail.header">
      {isLong && (
        <p dir="auto" className={styles.wholeTitle}>
          {title}
        </p>
      )}
      {lead && <p className={styles.wholeTitle}>{lead}</p>}
      <State {...props} />
    </header>
  );
}

function State({
  chips,
  facts = [],
  headerFooter,
}: Pick<DetailHeaderProps, 'chips' | 'facts' | 'headerFooter'>) {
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
