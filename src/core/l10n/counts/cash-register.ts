/*
 * Labels the cash-out line in French, English and Arabic; the count covers expenses alone, as
 * refunds are named without a number, so a count of 0 does not rule out refunds.
 */
import { plural } from '../plural.ts';

export const cashOutSummary = plural(
  {
    one: '− Sorties ({count} dépense) et remboursements',
    other: '− Sorties ({count} dépenses) et remboursements',
  },
  { one: '− Cash out ({count} expense) and refunds', other: '− Cash out ({count} expenses) and refunds' },
  {
    zero: '− المبالغ المُخرجة (لا مصروف) والمبالغ المستردة',
    one: '− المبالغ المُخرجة (مصروف واحد) والمبالغ المستردة',
    two: '− المبالغ المُخرجة (مصروفان) والمبالغ المستردة',
    few: '− المبالغ المُخرجة ({count} مصاريف) والمبالغ المستردة',
    many: '− المبالغ المُخرجة ({count} مصروفًا) والمبالغ المستردة',
    other: '− المبالغ المُخرجة ({count} مصروف) والمبالغ المستردة',
  },
);
