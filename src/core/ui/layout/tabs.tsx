import { Tabs as Base } from '@base-ui/react/tabs';
import { Activity, type ReactNode, useState } from 'react';
import styles from './tabs.module.css';

export interface Tab {
  /** Names the tab to `value` and `onChange`. */
  id: string;
  label: string;
  content: ReactNode;
  testId?: string;
}

interface TabsProps {
  tabs: readonly Tab[];
  /** The tab that shows, where the page decides it; otherwise it begins with the first. */
  value?: string;
  onChange?: (id: string) => void;
  testId?: string;
}

/**
 * Several contents in one place. Each is built when its tab is first opened, and keeps what is written in it.
 *
 *     <Tabs tabs={[
 *       { id: 'devices', label: t(devices), content: <Devices … /> },
 *       { id: 'payments', label: t(payments), content: <Payments … /> },
 *     ]} />
 */
export function Tabs({ tabs, value, onChange, testId }: TabsProps) {
  const [chosen, setChosen] = useState<string>();
  const wanted = value ?? chosen;
  const current = tabs.some(({ id }) => id === wanted) ? wanted : tabs[0]?.id;
  const [opened, setOpened] = useState<ReadonlySet<string | undefined>>(new Set([current]));
  if (!opened.has(current)) setOpened(new Set([...opened, current]));
  const choose = (id: string) => {
    setChosen(id);
    onChange?.(id);
  };
  return (
    <Base.Root value={current} onValueChange={choose} className={styles.tabs}>
      <Base.List className={styles.bar} data-testid={testId}>
        {tabs.map(({ id, label, testId: tabTestId }) => (
          <Base.Tab key={id} value={id} className={styles.tab} data-testid={tabTestId}>
            {label}
          </Base.Tab>
        ))}
      </Base.List>
      {tabs.map(({ id, content }) => (
        <Base.Panel key={id} value={id} keepMounted className={styles.panel}>
          {opened.has(id) && <Activity mode={id === current ? 'visible' : 'hidden'}>{content}</Activity>}
        </Base.Panel>
      ))}
    </Base.Root>
  );
}
