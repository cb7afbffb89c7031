import { Tabs as Base } from '@base-ui/react/tabs';
import { Activity, createContext, memo, type ReactNode, useDeferredValue, useRef, useState } from 'react';
import { useFormFactor } from './form-factor.ts';
import styles from './tabs.module.css';

export interface Tab {
  /** Identifies the tab for `value` and `onChange`. */
  id: string;
  label: string;
  content: ReactNode;
  testId?: string;
}

/** The label of the surrounding tab. A section that fills the tab does not repeat it as its title. */
export const TabName = createContext<string | undefined>(undefined);

interface TabsProps {
  tabs: readonly Tab[];
  /** The selected tab, if the page controls it. By default the first one is selected initially. */
  value?: string;
  onChange?: (id: string) => void;
  /** Each tab fills the remaining height and scrolls by itself. */
  fill?: boolean;
  testId?: string;
}

/**
 * Several contents in the same place. Each is built when its tab is first opened, and then keeps its state.
 *
 *     <Tabs tabs={[
 *       { id: 'devices', label: t(devices), content: <Devices … /> },
 *       { id: 'payments', label: t(payments), content: <Payments … /> },
 *     ]} />
 */
export function Tabs({ tabs, value, onChange, fill = false, testId }: TabsProps) {
  const [chosen, setChosen] = useState<string>();
  const wanted = value ?? chosen;
  const current = tabs.some(({ id }) => id === wanted) ? wanted : tabs[0]?.id;
  const [opened, setOpened] = useState<ReadonlySet<string | undefined>>(new Set([current]));
  if (!opened.has(current)) setOpened(new Set([...opened, current]));
  // The page above comes first: drawing all of it at once would hold up a slow phone.
  const isDue = useDeferredValue(true, false);
  const root = useRef<HTMLDivElement>(null);
  const phone = useFormFactor() === 'phone';
  const choose = (id: string) => {
    setChosen(id);
    onChange?.(id);
    // On a phone the tabs may be so low that their content is out of sight.
    if (phone && !fill) requestAnimationFrame(() => root.current?.scrollIntoView({ behavior: 'smooth' }));
  };
  return (
    <Base.Root
      ref={root}
      value={current}
      onValueChange={choose}
      className={fill ? `${styles.tabs} ${styles.fill}` : styles.tabs}
    >
      <Base.List className={styles.bar} data-testid={testId}>
        {tabs.map(({ id, label, testId: tabTestId }) => (
          <Base.Tab key={id} value={id} className={styles.tab} data-testid={tabTestId}>
            {label}
          </Base.Tab>
        ))}
      </Base.List>
      {tabs.map(({ id, label, content }) => (
        <Base.Panel key={id} value={id} keepMounted className={styles.panel}>
          {isDue && opened.has(id) && (
            <Opened shown={id === current}>
              <TabName value={label}>{content}</TabName>
            </Opened>
          )}
        </Base.Panel>
      ))}
    </Base.Root>
  );
}

interface OpenedProps {
  shown: boolean;
  children: ReactNode;
}

/** What a tab shows. While it is hidden it isn't drawn anew, as it would read its data each time. */
const Opened = memo(
  ({ shown, children }: OpenedProps) => <Activity mode={shown ? 'visible' : 'hidden'}>{children}</Activity>,
  (before, after) => !before.shown && !after.shown,
);
