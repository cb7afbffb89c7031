/*
 * Renders a customer's statement as a table: an opening line, a line for each entry in the order
 * given, and a closing line with the totals, followed by the total due. `Entry` only builds a
 * label; the opening, the entries and the closing all end in `Line`, which formats the date and
 * leaves zero debits and credits blank. No balance is added up here: running balances and totals
 * are shown as the statement brings them. Without entries, the opening and closing lines stay and
 * a note appears below the table.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import {
  closingBalanceTitle,
  type Statement,
  type StatementEntry,
  statementKinds,
  statementTexts as texts,
} from '#documents/customers/customer-statement.ts';
import styles from './statement-table.module.css';

/** The entries of a statement, between the opening and the closing balance. */
export function StatementTable({ statement }: { statement: Statement }) {
  const t = useText();
  const { from, to, openingBalance, entries, totalDebit, totalCredit, closingBalance } = statement;
  return (
    <div className={styles.frame}>
      <table className={styles.table} data-testid="customer-statement">
        <thead>
          <tr>
            <th>{t(texts.date)}</th>
            <th>{t(texts.reference)}</th>
            <th>{t(texts.debit)}</th>
            <th>{t(texts.credit)}</th>
            <th>{t(texts.balance)}</th>
          </tr>
        </thead>
        <tbody>
          <Line
            date={from}
            label={t(texts.opening)}
            balance={openingBalance}
            testId="customer-statement-opening"
          />
          {entries.map((entry, index) => (
            <Entry
              // biome-ignore lint/suspicious/noArrayIndexKey: an entry has nothing but its place
              key={index}
              entry={entry}
              testId={`customer-statement-row-${index}`}
            />
          ))}
        </tbody>
        <tfoot>
          <Line
            date={to}
            label={t(texts.closing)}
            debit={totalDebit}
            credit={totalCredit}
            balance={closingBalance}
            testId="customer-statement-closing"
          />
        </tfoot>
      </table>
      {entries.length === 0 && (
        <Note size="m" testId="customer-statement-empty">
          {t(texts.nothing)}
        </Note>
      )}
      <p className={styles.due} data-testid="customer-statement-total-due">
        {t(closingBalanceTitle(statement))}{' '}
        <MoneyText amount={Math.abs(closingBalance)} tone={closingBalance > 0 ? 'debt' : 'neutral'} />
      </p>
    </div>
  );
}

/**
 * Puts the label together from the parts that apply. A first cycle goes unnamed: with `cycle` 1
 * the condition gives `false`, with 2 it gives the text for cycle 2.
 */
function Entry({ entry, testId }: { entry: StatementEntry; testId: string }) {
  const t = useText();
  const { kind, reference, cycle, pending } = entry;
  // A kind that has no words here shows its own code in the label instead of failing.
  const words = statementKinds[kind];
  const label = [
    words ? t(words) : kind,
    reference,
    cycle > 1 && t(texts.cycle, { number: cycle }),
    pending && t(texts.inProgress),
  ];
  // The spread brings the date, the amounts and the balance. `label` and `testId` come after it,
  // so they win over fields of the same name.
  return <Line {...entry} label={joinFacts(label)} testId={testId} />;
}

interface LineProps {
  date: string;
  label: string;
  /**
   * The opening line passes neither debit nor credit, so both count as 0 and their cells stay
   * empty.
   */
  debit?: number;
  credit?: number;
  balance: number;
  testId: string;
}

function Line({ date, label, debit = 0, credit = 0, balance, testId }: LineProps) {
  const format = useFormats();
  // A date that can't be parsed gives NaN and is shown as it came. One of ten characters, such as
  // 2026-03-05, goes on as text: parsed, it means midnight UTC, which is still the day before in
  // zones west of it.
  const instant = Date.parse(date);
  return (
    <tr data-testid={testId}>
      <td>{Number.isNaN(instant) ? date : date.length === 10 ? format.day(date) : format.date(instant)}</td>
      <td>{label}</td>
      <td>{debit !== 0 && <MoneyText amount={debit} />}</td>
      <td>{credit !== 0 && <MoneyText amount={credit} />}</td>
      <td>
        <MoneyText amount={balance} />
      </td>
    </tr>
  );
}
