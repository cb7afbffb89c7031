/*
 * Books payments and small expenses, and keeps a running cash total for each opening time and
 * branch. Sessions come into being with their first movement, and payments and expenses store the
 * session's id right away, although its row is added only by close. For that reason close has to
 * run once, after the last call of receive and spend: cash that moves later would be missing from
 * the counted amount.
 */
import type { PaymentMethod, PaymentType } from '#core/codes/payments.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { OpeningHours } from './opening-hours.ts';
import type { YearBook } from './year-book.ts';

const currency = 'DZD';
const FLOAT = 500_000;

interface Received {
  readonly at: number;
  readonly amount: number;
  readonly type: PaymentType;
  readonly branchId: string;
  readonly customerId: string | null;
  readonly caseId?: string;
  readonly saleId?: string;
}

interface Session {
  readonly id: string;
  readonly branchId: string;
  readonly opening: number;
  /**
   * The net of cash received and spent, without the opening float.
   */
  cash: number;
}

/**
 * The weights add up to 100, so they read as percentages. Cash must stay first, because receive
 * takes the first entry for sales.
 */
const methods: readonly { method: PaymentMethod; weight: number }[] = [
  { method: 'cash', weight: 80 },
  { method: 'ccp_baridimob', weight: 11 },
  { method: 'card_tpe', weight: 7 },
  { method: 'cheque', weight: 2 },
];

/** All payments and expenses, in the cash session of their day and branch. */
export class Till {
  readonly #book: YearBook;
  readonly #hours: OpeningHours;
  readonly #sessions = new Map<string, Session>();

  constructor(book: YearBook, hours: OpeningHours) {
    this.#book = book;
    this.#hours = hours;
  }

  receive({ at, amount, caseId, ...payment }: Received): void {
    const book = this.#book;
    const { method } = payment.saleId ? methods[0]! : book.random.pickWeighted(methods);
    const paymentId = book.add(payments, at, {
      ...payment,
      caseId,
      amount,
      method,
      currency,
      number: book.numberAt('PAY', at),
      receivedAt: at,
      receivedBy: book.shop.staff.cashier,
      cashSessionId: method === 'cash' ? this.#move(at, payment.branchId, amount) : null,
    });
    // Only payments for a case are allocated. A sale is linked by its saleId alone.
    if (caseId) book.add(paymentAllocations, at, { paymentId, caseId, amount, branchId: payment.branchId });
  }

  /** A small expense in cash. */
  spend(at: number, branchId: string, amount: number, note: string): void {
    const cashSessionId = this.#move(at, branchId, -amount);
    const userId = this.#book.shop.staff.cashier;
    const expense = { category: 'transport', amount, currency, spentAt: at, note } as const;
    this.#book.add(expenses, at, { ...expense, branchId, cashSessionId, userId });
  }

  /** Closes the sessions of all past days. Today's stay open. */
  close(): void {
    const { random, now, shop } = this.#book;
    // Moving nothing makes sure that each branch has a session for the current opening, even if no
    // cash has moved yet.
    for (const { id: branchId } of shop.branches) this.#move(now, branchId, 0);
    const today = this.#hours.openingBefore(now);
    const inOrder = [...this.#sessions.values()].sort((a, b) => a.opening - b.opening);
    for (const [index, { id, branchId, opening, cash }] of inOrder.entries()) {
      // An opening that still lies ahead must not give the row a date in the future.
      const openedAt = Math.min(opening, now);
      const begun = {
        id,
        branchId,
        currency,
        openedAt,
        number: this.#book.numberAt('Z', opening),
        numberSeq: index + 1,
        openingFloat: FLOAT,
        openedBy: shop.staff.cashier,
      };
      // Positive when cash is missing, negative when there is too much. With a cash total of
      // 1,200,000 and 5,000 missing, the count is 500,000 + 1,200,000 - 5,000 = 1,695,000.
      const missing = random.chance(0.04) ? random.pick([5000, 10_000, -5000]) : 0;
      const end = {
        status: 'closed' as const,
        closedAt: this.#hours.closingOf(opening) + 10 * 60_000,
        closedBy: shop.staff.cashier,
        countedCash: FLOAT + cash - missing,
        note: missing === 0 ? null : 'Erreur de rendu de monnaie',
      };
      // The id in begun replaces the one that the book makes, otherwise the payments would point
      // to no session. For the current opening the spread adds nothing, so the row has no closing
      // fields.
      this.#book.add(cashSessions, openedAt, { ...begun, ...(opening < today && end) });
    }
  }

  /** Returns the id of the session. */
  #move(at: number, branchId: string, amount: number): string {
    const opening = this.#hours.openingBefore(at);
    const key = `${opening} ${branchId}`;
    const session = this.#sessions.get(key) ?? { id: this.#book.idAt(opening), branchId, opening, cash: 0 };
    session.cash += amount;
    this.#sessions.set(key, session);
    return session.id;
  }
}
