/*
 * Wraps DataList for one kind of event in a part's history and supplies the loading, failed and
 * empty views, so that a caller gives only its columns, card and texts. Rows come in portions:
 * usePortion receives the first limit and the function that turns a limit into a provider. Nothing
 * is sorted here, so the order of the rows is up to that provider.
 */
import type { Portion } from '#core/db/portion.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { DataList, type DataListProps } from '#core/ui/list/data-list.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';

interface HistoryListProps<Row> extends Pick<DataListProps<Row>, 'columns' | 'card' | 'onOpen'> {
  /** The prefix of the test ids: `part-movements` gives `part-movements-list`. */
  name: string;
  /**
   * Texts are passed untranslated and go through t here, so callers need no language of their own.
   */
  title: Text;
  /** How many are shown at first. */
  first: number;
  /**
   * Retrying refreshes rows(first). For that to reach the provider that failed, equal limits have
   * to give the same provider.
   */
  rows: (limit: number) => LiveProvider<Portion<Row>>;
  icon: string;
  empty: Text;
  failed: Text;
}

/** A list of events in the history of a part, newest first. */
export function HistoryList<Row extends { id: string }>(props: HistoryListProps<Row>) {
  // What remains in table is the columns, the card and onOpen. It is spread first, so the props
  // written after it win.
  const { name, title, first, rows, icon, empty, failed, ...table } = props;
  const t = useText();
  const container = useContainer();
  const hasCards = useFormFactor() === 'phone';
  return (
    <Section title={t(title)} open={hasCards} testId={name}>
      <DataList
        {...table}
        rows={usePortion(first, rows)}
        rowId={({ id }) => id}
        embedded
        whenLoading={<Skeleton variant="list" count={3} padding={0} testId={`${name}-loading`} />}
        whenFailed={
          <LoadErrorView
            detail={t(failed)}
            onRetry={() => container.refresh(rows(first))}
            compact
            retryTestId={`${name}-load-retry`}
            testId={`${name}-load-error`}
          />
        }
        whenEmpty={
          <UnlessArriving compact>
            <StateView icon={icon} title={t(empty)} compact testId={`${name}-empty`} />
          </UnlessArriving>
        }
        testId={`${name}-list`}
      />
    </Section>
  );
}
