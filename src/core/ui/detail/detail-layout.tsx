import type { ReactNode } from 'react';
import { useWidth } from '../layout/form-factor.ts';
import { type Tab, Tabs } from '../layout/tabs.tsx';
import { PageFrame } from '../page/page-frame.tsx';
import { PageSpace, useHasAppBar } from '../page/page-space.tsx';
import { DetailBar } from './detail-bar.tsx';
import { DetailHeader, type DetailHeaderProps, PhoneDetailHeader } from './detail-header.tsx';
import styles from './detail-layout.module.css';

interface DetailLayoutProps extends DetailHeaderProps {
  /** Tabs, in place of the sections or below them. */
  tabs?: readonly Tab[];
  /** Cards next to the record, or above its sections if the page is too narrow. */
  side?: ReactNode;
  /** The sections of the record. */
  children?: ReactNode;
  testId?: string;
}

/** From this width on, `side` has a column of its own. */
const TWO_PANES = 960;

/**
 * The page of one record.
 *
 *     <DetailLayout
 *       title={repair.code}
 *       chips={<StatusBadge … />}
 *       nextStep={{ label: t(startRepair), onPress: start }}
 *       actions={[{ label: t(print), icon: mdiPrinter, intent: 'print', pinned: true, onPress: print }]}
 *       side={<CustomerCard … />}
 *     >
 *       <Section title={t(devices)}>…</Section>
 *     </DetailLayout>
 */
export function DetailLayout({ testId, ...detail }: DetailLayoutProps) {
  return (
    <PageSpace title={detail.title} testId={testId}>
      <Detail {...detail} />
    </PageSpace>
  );
}

function Detail({ tabs = [], side, children, ...header }: Omit<DetailLayoutProps, 'testId'>) {
  const phone = useHasAppBar();
  const width = useWidth();
  const twoPanes = side !== undefined && width >= TWO_PANES;
  const { title, actions = [], overflow, nextStep } = header;
  const secondary = actions.find(({ pinned }) => pinned);
  return (
    <PageFrame
      title={title}
      actions={phone ? actions.filter((action) => action !== secondary) : []}
      overflow={phone ? overflow : []}
      headless
      fill
      footer={phone && <DetailBar nextStep={nextStep} secondary={secondary} />}
    >
      <div
        className={`${styles.detail} ${twoPanes ? styles.twoPanes : ''} ${phone ? styles.phone : ''}`}
        // On a phone, its buttons are in the bars: nothing else in there would let the keys scroll it.
        tabIndex={phone && tabs.length === 0 ? 0 : undefined}
        data-testid="tvx_detail.sections"
      >
        {phone ? <PhoneDetailHeader {...header} /> : <DetailHeader {...header} />}
        {side && (
          <div className={styles.side} data-testid="tvx_detail.side">
            {side}
          </div>
        )}
        <div className={styles.main}>
          {tabs.length > 0 ? <Tabs tabs={tabs} testId="tvx_detail.tabs" /> : children}
        </div>
      </div>
    </PageFrame>
  );
}
