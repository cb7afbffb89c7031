import type { PaymentMethod } from '#core/codes/payments.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import type { ProblemText } from '#core/ui/form/form-problems.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CorrectionDialog } from './correction-dialog.tsx';

/** A text, or one with amounts that are written as the user reads them. */
export type Wording = Text | ProblemText;

/** What somebody says of money that is given back, given up or taken back. */
interface CorrectionEntry {
  /** 0 where none is asked for. */
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly reference: string;
  readonly reason: string;
}

/** A way to put money right: what is said of it, what is asked, and what is done then. */
export interface Correction {
  readonly title: Wording;
  readonly explanation: Wording;
  readonly warning?: Wording | undefined;
  /** Asks how much; the most is there from the start. */
  readonly amount?: { readonly label: Text; readonly most: number };
  /** Money changes hands: asks how. */
  readonly returnsMoney?: boolean;
  /** Cash goes back the way it came. */
  readonly returnsCash?: boolean;
  readonly confirm: Text;
  /** Where "Cancel" could mean what is asked about. */
  readonly keep?: Text;
  /** Somebody loses money or a payment by it. */
  readonly danger?: boolean;
  /** Is done on this device, without waiting for the server. */
  readonly worksOffline?: boolean;
  /** Does it, once for the same `id`, and gives what to tell; `false` where its author would rather leave it. */
  readonly run: (entry: CorrectionEntry, id: string) => Promise<Wording | false>;
}

/** Asks for what a correction needs and a reason, and carries it out. Says whether it was done. */
export async function correctMoney(container: Container, correction: Correction): Promise<boolean> {
  return (await showModal<boolean>(container, <CorrectionDialog correction={correction} />)) ?? false;
}
