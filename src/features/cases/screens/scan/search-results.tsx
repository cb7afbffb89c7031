/*
 * Lists the repairs and customers that match the search on the scan page. Both lists are loaded in
 * portions side by side, and nothing is shown until both have a count, so that the total and the
 * “no results” view are right. Each list then becomes a group of buttons that lead to the repair
 * or the customer, with a way to load the rest.
 */
import { mdiAccountOutline } from '@mdi/js';
import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { NoResultsView } from '#core/ui/feedback/no-results-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { RowsFound } from '#core/ui/list/rows-found.tsx';
import { type ShownRows, usePortion } from '#core/ui/list/use-portion.ts';
import { customerMatchesProvider } from '#features/customers/data/index.ts';
import { customerPath, customersPath } from '#features/customers/index.ts';
import { CardButton } from '../../components/card-button.tsx';
import { CaseStatusBadge } from '../../components/case-status-badge.tsx';
import { caseDeviceLine, caseDisplayReference } from '../../data/case-summary.ts';
import { caseMatchesProvider } from '../../data/lookup/find-cases.ts';
import { activeCasesPath, casePath } from '../../paths.ts';
import * as texts from './texts.ts';

/** Repairs and customers that match a text of at least two letters. */
export function SearchResults({ search }: { search: string }) {
  // The caller trims the text, so spaces do not count: “b” shows nothing, “be” starts a search.
  // Matches is a component of its own so that its hooks, and with them the queries, exist only for
  // a long enough text.
  return search.length < 2 ? null : <Matches search={search} />;
}

function Matches({ search }: { search: string }) {
  const t = useText();
  const format = useFormats();
  const navigator = useNavigator();
  const mayOpen = useWatch(mayOpenProvider);
  const maySeeRepairs = mayOpen(activeCasesPath);
  // Hooks may not be skipped, so a member without access to repairs searches for an empty text
  // instead. The provider must still deliver a count for it, because the check below waits for
  // both lists.
  const repairs = usePortion(
    20,
    (limit) => caseMatchesProvider({ search: maySeeRepairs ? search : '', limit }),
    { keepsLast: true },
  );
  const maySeeCustomers = mayOpen(customersPath);
  // Works like the repairs above, with its own permission and a smaller portion.
  const customers = usePortion(
    8,
    (limit) => customerMatchesProvider({ search: maySeeCustomers ? search : '', limit }),
    { keepsLast: true },
  );
  // Waits for both: with 0 repairs and customers still loading, going on would compare or add an
  // undefined count.
  if (repairs.count === undefined || customers.count === undefined) {
    return (
      <section aria-label={t(texts.searching)}>
        <Skeleton variant="list" count={3} padding={0} testId="scan-searching" />
      </section>
    );
  }
  // Counts all matches, not only the rows on screen: 4 repairs and 60 customers give 64, even if
  // few of them are loaded.
  const count = repairs.count + customers.count;
  // The view is wrapped in UnlessArriving because an empty result means little while the data is
  // still on its way.
  if (count === 0) {
    return (
      <UnlessArriving compact>
        <NoResultsView query={search} compact testId="scan-no-results" />
      </UnlessArriving>
    );
  }
  return (
    <section aria-label={t(texts.results)}>
      <RowsFound count={count} />
      <Stack gap={4} testId="scan-results">
        <Group title={t(texts.repairs)} of={repairs}>
          {(repair) => (
            <li key={repair.id}>
              <CardButton
                onPress={() => navigator.push(casePath(repair.id))}
                testId={`scan-case-${repair.id}`}
              >
                <ListCard
                  title={<bdi dir="ltr">{caseDisplayReference(repair)}</bdi>}
                  details={
                    <p>
                      <bdi>{repair.customerName}</bdi> · <bdi>{caseDeviceLine(repair)}</bdi>
                    </p>
                  }
                  end={<CaseStatusBadge status={repair.status} />}
                />
              </CardButton>
            </li>
          )}
        </Group>
        <Group title={t(texts.customers)} of={customers}>
          {({ id, name, primaryPhone }) => (
            <li key={id}>
              <CardButton onPress={() => navigator.push(customerPath(id))} testId={`scan-customer-${id}`}>
                <ListCard
                  start={<Icon path={mdiAccountOutline} />}
                  title={name}
                  details={primaryPhone && format.phone(primaryPhone)}
                />
              </CardButton>
            </li>
          )}
        </Group>
      </Stack>
    </section>
  );
}

/**
 * Row ties the list to the function that draws it, so one group can hold repairs and another
 * customers. That function has to set the key of each item, as Group adds none.
 */
interface GroupProps<Row> {
  title: string;
  of: ShownRows<Row>;
  children: (row: Row) => ReactNode;
}

function Group<Row>({ title, of, children }: GroupProps<Row>) {
  // Covers both missing and empty data, so that a search with matches on one side only shows no
  // empty heading for the other.
  if (!of.data?.length) return null;
  return (
    <Section title={title} open>
      <Stack as="ul" gap={2}>
        {of.data.map(children)}
      </Stack>
      <Rest of={of} />
    </Section>
  );
}
