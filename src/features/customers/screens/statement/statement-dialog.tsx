/*
 * Shows a customer's statement for a chosen period and offers to print it. The chosen period and
 * the customer's id select a provider that asks the server, and its status decides whether a
 * skeleton, an error with a retry or the table appears. Picking another period selects another
 * provider, so nothing has to be reloaded by hand. Printing takes the statement on the screen and
 * doesn't ask the server again.
 */
import { mdiPrinter } from '@mdi/js';
import { useState } from 'react';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { type Container, family, live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { clockProvider } from '#core/time/clock.ts';
import { nowProvider } from '#core/time/now.ts';
import { type Period, periodOf, refreshPeriod } from '#core/time/period.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import { statementTexts } from '#documents/customers/customer-statement.ts';
import { customerOnlineApiProvider } from '../../data/customer-online-api.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import { needsInternet } from '../../texts.ts';
import { printStatement } from './print-statement.ts';
import { StatementTable } from './statement-table.tsx';
import * as texts from './texts.ts';

/**
 * Needs no more than id and name, so a caller doesn't have to hold a whole profile.
 */
type Owner = Pick<CustomerProfile, 'id' | 'name'>;

/**
 * The period is part of the argument along with the id, so each statement belongs to one customer
 * and one period.
 */
const statementProvider = family(({ id, period }: { id: string; period: Period }) =>
  live('customerStatement', (ref) => ref.read(customerOnlineApiProvider).statement(id, period)),
);

/** Shows a customer's statement: everything they were billed and have paid in a period. It comes from the server. */
export function showStatement(container: Container, customer: Owner): Promise<unknown> {
  const options = { size: 'l', fullScreenOnPhone: true } as const;
  return showModal(container, <StatementDialog customer={customer} />, options);
}

function StatementDialog({ customer: { id, name } }: { customer: Owner }) {
  const t = useText();
  const container = useContainer();
  const zone = useWatch(shopZoneProvider);
  // The function form runs once, when the dialog opens, so later renders don't put the user's
  // choice back to this month. The clock is read, not watched, as just the opening moment matters
  // here. The picker's handler ignores an empty value, so there is a period at all times.
  const [chosen, setChosen] = useState(() => periodOf('thisMonth', container.read(clockProvider)(), zone));
  // The state keeps what was chosen, while the period in use is worked out again from it whenever
  // the watched time changes. The picker and the request below both take this result, so the dates
  // shown are those that were asked for.
  const period = refreshPeriod(chosen, useWatch(nowProvider));
  // Kept in a variable because a retry must refresh the same provider that is being watched.
  const asked = statementProvider({ id, period });
  // Printing is possible in the status 'data' alone, so a statement that is loading or has failed
  // can't reach printStatement.
  const statement = useWatch(asked);
  return (
    <ModalScaffold
      title={joinFacts([t(statementTexts.title), name])}
      primaryLabel={t(texts.print)}
      primaryIcon={mdiPrinter}
      primaryIntent="print"
      onPrimary={
        statement.status === 'data' ? () => printStatement(container, name, statement.data) : undefined
      }
      testIds={{ primary: 'customer-statement-print' }}
    >
      <Stack gap={4}>
        <Note size="m">{t(texts.explained)}</Note>
        <PeriodPicker
          label={t(statementTexts.period)}
          value={period}
          onChange={(next) => next && setChosen(next)}
          presets={['thisMonth', 'last30', 'last90']}
          zone={zone}
          testId="customer-statement-period"
        />
        {statement.status === 'loading' && <Skeleton variant="list" count={4} padding={0} />}
        {statement.status === 'error' && (
          <OnlineErrorView
            error={statement.error}
            title={t(texts.loadFailed)}
            offline={t(needsInternet)}
            onRetry={() => container.refresh(asked)}
            name="customer"
            failedTestId="customer-online-error"
          />
        )}
        {statement.status === 'data' && <StatementTable statement={statement.data} />}
      </Stack>
    </ModalScaffold>
  );
}
