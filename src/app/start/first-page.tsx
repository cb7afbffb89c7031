/*
 * Shows how many customers the database on this device holds, as a single live figure under a
 * title. It borrows its styles from the start problem screen, so a change to the page class there
 * alters this page too.
 */
import { mdiAccountGroupOutline } from '@mdi/js';
import { appDatabaseProvider, countRows } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { live, useWatch } from '#core/providers/index.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import styles from './start-problem-view.module.css';

const customers = text('Clients', 'Customers', 'الزبائن');
const onThisDevice = text('{count} sur cet appareil', '{count} on this device', '{count} على هذا الجهاز');

/**
 * Watches the database provider and does not just read it, so that the count follows if the
 * database is replaced.
 */
const customerCountProvider = live('customerCount', (ref) =>
  countRows(ref.watch(appDatabaseProvider), 'customers'),
);

/** Stands here until the shell does: one live figure from the database. */
export function FirstPage() {
  const t = useText();
  // Undefined until the first count is there, and then the title stands alone. The check below is
  // against undefined and not for truth, so a count of 0 still gets its message.
  const { data: count } = useWatch(customerCountProvider);
  return (
    <main className={styles.page}>
      <StateView
        icon={mdiAccountGroupOutline}
        title={t(customers)}
        {...(count !== undefined && { message: t(onThisDevice, { count }) })}
        testId="customer-count"
      />
    </main>
  );
}
