import type { ReactElement } from 'react';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { untilRead } from '#core/providers/until-read.ts';
import type { ProblemText } from '#core/ui/form/form-problems.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { CorrectionDialog } from './correction-dialog.tsx';

/** A text, with its values if it has any. Amounts in them are written in the reader's format. */
export type Wording = Text | ProblemText;

/** What a member typed to refund, write off or reverse money. */
interface CorrectionEntry {
  /** 0 if the dialog does not ask for an amount. */
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly reference: string;
  readonly reason: string;
}

/** Describes a correction, such as a refund: its words, what the dialog asks for, and what happens then. */
export interface Correction {
  /** What is corrected, and on which record: `refund ${repair.id}`. */
  readonly of: string;
  readonly title: Wording;
  readonly explanation: Wording | ReactElement;
  /** What somebody loses by it, for the typed amount. */
  readonly warning?: (amount: number) => Wording | undefined;
  /** Asks for an amount. The field starts with the highest possible one. */
  readonly amount?: { readonly label: Text; readonly most: number };
  /** Asks for the method by which the money is given back. */
  readonly returnsMoney?: boolean;
  /** Cash has to come out of the drawer. */
  readonly returnsCash?: boolean;
  readonly confirm: Text;
  /** The label of the button that closes the dialog, where “Cancel” could be taken for the correction itself. */
  readonly keep?: Text;
  /** Somebody loses money or a payment, so the button is red. */
  readonly danger?: boolean;
  /** Works on this device, without the server. */
  readonly worksOffline?: boolean;
  /**
   * Carries the correction out, once for each `id`. Resolves to what the user is told, or to `false` if they changed
   * their mind.
   */
  readonly run: (entry: CorrectionEntry, id: string) => Promise<Wording | false>;
}

/** Opens the dialog for a correction. Resolves to true if it was carried out. */
export async function correctMoney(container: Container, correction: Correction): Promise<boolean> {
  if (correction.returnsMoney || correction.returnsCash) await untilRead(container, CashDrawer.reads());
  return (await showModal<boolean>(container, <CorrectionDialog correction={correction} />)) ?? false;
}
