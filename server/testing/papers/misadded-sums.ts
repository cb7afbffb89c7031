/*
 * Reads a document's text as rows of cells, takes the last cell of each as an amount in
 * hundredths, and works the sums out again from the row labels alone. The same parsed lines feed
 * the checks in turn: the details under a price, the total with its taxes, then what was paid and
 * what is left. Each mismatch adds one entry to the returned list, so an empty list means that the
 * sums agree.
 */
import { sumOf } from '#core/data/group-by.ts';

/** A line of a document: its text, and its last figure in hundredths. */
interface Line {
  readonly cells: readonly string[];
  readonly amount: number;
}

const figure = /^([-−+]?)([\d ]+)(?:,(\d\d))? (?:DA|€)$/;

function linesOf(said: string): Line[] {
  return said.split('\n').flatMap((line) => {
    const cells = line.split(' | ');
    const found = cells.length > 1 && figure.exec(cells.at(-1)!);
    if (!found) return [];
    // `1 234,50 DA` gives 123450, and `45 DA` gives 4500, as absent cents count as `00`. Rows with
    // a single cell, or without an amount at their end, were dropped above.
    const [, sign, whole, cents = '00'] = found;
    const amount = Number(whole!.replaceAll(' ', '') + cents);
    return [{ cells, amount: sign === '-' || sign === '−' ? -amount : amount }];
  });
}

/**
 * Adds up a French invoice, delivery note or sale receipt like a reader with a pencil, and returns the sums that are
 * wrong. It shares no code with the documents themselves.
 *
 *     expect(misaddedSums(readDocument(invoice))).toEqual([]);
 */
export function misaddedSums(said: string): string[] {
  const lines = linesOf(said);
  const faults: string[] = [];
  const check = (what: string, found: number, expected: number) => {
    if (found !== expected) faults.push(`${what}: ${found}, not ${expected}`);
  };
  const sum = (label: RegExp) =>
    sumOf(
      lines.filter(({ cells }) => label.test(cells[0]!)),
      ({ amount }) => amount,
    );

  const isPrice = ({ cells }: Line) => /^\d+(\. |$)/.test(cells[0]!);
  const isDetail = ({ cells }: Line) => cells[0] === '' || cells[0]!.startsWith('  ');
  for (const [index, line] of lines.entries()) {
    const next = lines.slice(index + 1);
    // Details are the run of unlabelled or indented rows right after a price; -1 means that the
    // run reaches the last line.
    const end = next.findIndex((detail) => !isDetail(detail));
    const details = isPrice(line) ? next.slice(0, end === -1 ? undefined : end) : [];
    const whole = sumOf(details, ({ amount }) => amount);
    if (details.length > 0) check(line.cells.join(' '), whole, line.amount);
  }

  const prices = sumOf(lines.filter(isPrice), ({ amount }) => amount);
  const before = prices + sum(/^(Frais divers|Remise)/);
  const total = sum(/^Total( TTC)?$/);
  const withoutTax = lines.find(({ cells }) => cells[0] === 'Total HT');
  const taxes = sum(/^TVA /);
  if (withoutTax) check('Total TTC', total, withoutTax.amount + taxes + sum(/^Arrondi/));
  // If the prices add up to `Total HT`, tax comes on top: 10000 and 1900 of TVA must give 11900.
  // Otherwise the prices are taken to hold the tax already, and it isn't added again.
  const isTaxOnTop = withoutTax?.amount === before;
  check('Total', total, before + (isTaxOnTop ? taxes : 0) + sum(/^Arrondi/));

  const paid = sum(/^Payé/);
  const money = sum(/^(PAY-|Autre succursale|Remboursement|Annulation|Gardé en avoir)/);
  check('Payé', paid, money);
  const owed = total - paid - sum(/^Abandon/) + sum(/^Réparation /);
  // An overpaid document must show 0 here, not a negative rest.
  check('Reste à payer', sum(/^Reste à payer/), Math.max(0, owed));
  return faults;
}
