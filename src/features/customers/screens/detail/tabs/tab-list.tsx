import { type ReactNode, useDeferredValue } from 'react';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Live, LiveProvider } from '#core/providers/index.ts';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import type { ShownRows } from '#core/ui/list/use-portion.ts';
import { loadFailed } from '../texts.ts';

interface TabListProps<T> {
  /** The prefix of the test ids: `customer-cases`. */
  name: string;
  of: LiveProvider<unknown>;
  rows: Live<readonly T[]> | ShownRows<T>;
  empty: { icon: string; title: Text; message: Text };
  children: (row: T) => ReactNode;
}

/** The list in a tab. If it is empty, it says so. */
export function TabList<T>({ name, of, rows, empty, children }: TabListProps<T>) {
  const t = useText();
  const { data } = rows;
  if (!data) {
    const failed = { detail: t(loadFailed), testId: `${name}-load-error` };
    return <NoDataView of={of} skeleton={{ variant: 'list', count: 3 }} failed={failed} />;
  }
  if (data.length === 0) {
    const { icon, title, message } = empty;
    return (
      <UnlessArriving>
        <StateView icon={icon} title={t(title)} message={t(message)} testId={`${name}-empty`} />
      </UnlessArriving>
    );
  }
  return (
    <Section testId={name}>
      <Rows rows={data}>{children}</Rows>
      {'showMore' in rows && <Rest of={rows} />}
    </Section>
  );
}

/** More rows than any screen shows at once. */
const FIRST = 30;

/** Draws the first rows at once and the others afterwards. A tab with hundreds of rows opens without delay. */
function Rows<T>({ rows, children }: Pick<TabListProps<T>, 'children'> & { rows: readonly T[] }) {
  return useDeferredValue(rows, rows.slice(0, FIRST)).map(children);
}
