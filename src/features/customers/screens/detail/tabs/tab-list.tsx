import { type ReactNode, useDeferredValue } from 'react';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { type LiveProvider, useContainer, useWatch } from '#core/providers/index.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { loadFailed } from '../texts.ts';

interface TabListProps<T> {
  /** What its parts are known by: `customer-cases`. */
  name: string;
  rows: LiveProvider<readonly T[]>;
  empty: { icon: string; title: Text; message: Text };
  children: (row: T) => ReactNode;
}

/** What one tab lists of a customer, or what there is to say while it lists nothing. */
export function TabList<T>({ name, rows, empty, children }: TabListProps<T>) {
  const t = useText();
  const container = useContainer();
  const { status, data } = useWatch(rows);
  if (!data && status === 'error') {
    return (
      <LoadErrorView
        detail={t(loadFailed)}
        onRetry={() => container.refresh(rows)}
        testId={`${name}-load-error`}
      />
    );
  }
  if (!data) return <Skeleton variant="list" count={3} padding={0} />;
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
    </Section>
  );
}

/** As many as no screen shows more of. */
const FIRST = 30;

/** Those in sight first, so that a page with hundreds of them opens at once; the others follow below. */
function Rows<T>({ rows, children }: Pick<TabListProps<T>, 'children'> & { rows: readonly T[] }) {
  return useDeferredValue(rows, rows.slice(0, FIRST)).map(children);
}
