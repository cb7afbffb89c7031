/*
 * Puts buttons that change, vanish or open a dialog on one page, to try out what hurried presses
 * do to them. Each button counts its effect in the state of `HurriedCounter`, and the `done`
 * output shows the counts as JSON, so a press that was wrongly taken shows up as a number too
 * high. `SavedSlowly` stands apart: it keeps its state to itself, and its result is seen only in
 * which button is there.
 */
import { mdiSend } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { close, collectPayment, deleteLabel, next, save } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { AmountField } from '../fields/amount-field.tsx';
import { Stepper } from '../fields/stepper.tsx';
import { FormDialog } from '../form/form-dialog.tsx';
import { useForm } from '../form/use-form.ts';
import { Sample } from '../gallery/sample.tsx';
import { askReason } from '../modal/ask-reason.tsx';
import { confirmDanger } from '../modal/confirm.tsx';
import { useClose } from '../modal/modal-scope.ts';
import { showModal } from '../modal/show-modal.ts';
import { IntentButton } from './intent-button.tsx';
import { useRecordActions } from './record-actions.ts';

/**
 * The captions that one button goes through. Each change of caption is a change of meaning, after
 * which `IntentButton` ignores presses for 300 ms.
 */
const steps = [
  text('Démarrer la réparation', 'Start the repair', 'بدء الإصلاح'),
  text('Marquer terminée', 'Mark as finished', 'تحديد كمنجزة'),
  text('Remettre au client', 'Hand over', 'تسليم للزبون'),
];
const sendInvitation = text("Envoyer l'invitation", 'Send the invitation', 'إرسال الدعوة');
const amount = text('Montant', 'Amount', 'المبلغ');
const moreThanOwed = text(
  'Encaisser plus que le reste ?',
  'Take more than is owed?',
  'تحصيل أكثر من الباقي؟',
);
const oneLess = text('Un de moins', 'One less', 'إنقاص واحد');
const oneMore = text('Un de plus', 'One more', 'زيادة واحد');

/**
 * The type argument has to agree with that of `useClose` in `PaymentDialog`, as the amount passes
 * from one to the other.
 */
const askForPayment = (container: Container, owed: number) =>
  showModal<number>(container, <PaymentDialog owed={owed} />, { size: 's' });

function PaymentDialog({ owed }: { owed: number }) {
  const t = useText();
  const container = useContainer();
  const tooMuch = { title: t(moreThanOwed), confirmLabel: t(collectPayment) };
  // The field starts with the whole amount owed, so paying everything takes no typing.
  const form = useForm(
    { amount: owed as TypedNumber },
    {
      async save({ amount }) {
        const paid = Number(amount);
        // Gives the amount, or `false` if the question was declined. With 500,000 owed, 500,000
        // goes through unasked, while 600,000 first has to be confirmed.
        return (paid <= owed || (await confirmDanger(container, tooMuch))) && paid;
      },
      done: useClose<number>(),
    },
  );
  return (
    <FormDialog title={t(collectPayment)} form={form} saveLabel={t(collectPayment)}>
      <AmountField {...form.field('amount')} label={t(amount)} autoFocus testId="amount" />
    </FormDialog>
  );
}

/** Saving takes a moment. Then another button stands in its place, as in a dialog that says what was done. */
function SavedSlowly() {
  const t = useText();
  const [step, setStep] = useState<'open' | 'saving' | 'saved' | 'closed'>('open');
  function begin() {
    // `loading` disables the button from here on, so a second press cannot start a second timer.
    setStep('saving');
    setTimeout(() => setStep('saved'), 500);
  }
  if (step === 'closed') return null;
  if (step === 'saved') {
    // The key differs from that of the save button, so React creates a new element instead of
    // relabelling the old one. For `useSettling` that is a first appearance, not a change of
    // meaning.
    return <IntentButton key="close" label={t(close)} onPress={() => setStep('closed')} testId="close" />;
  }
  return (
    <IntentButton key="save" label={t(save)} loading={step === 'saving'} onPress={begin} testId="save" />
  );
}

/** The server takes a moment over each invitation that it sends. */
function SlowInvitation({ onSent }: { onSent: () => void }) {
  // The wait of a second leaves time for more presses. `useRecordActions` remembers which record
  // is being worked on and drops them until the promise settles, so `onSent` is called once.
  const offer = useRecordActions({
    invite: {
      label: sendInvitation,
      icon: mdiSend,
      run: () => new Promise<void>((resolve) => setTimeout(resolve, 1000)).then(onSent),
    },
  });
  // The record is just a name here. Strings compare by value, so the same name counts as the same
  // record after another render, too. The second `'invite'` is the test id.
  return offer('Nadia', { invite: 'invite' }).map(({ label, onPress, testId }) => (
    <IntentButton key={label} label={label} onPress={() => onPress?.()} testId={testId!} />
  ));
}

/** What people press in a hurry: whatever a button becomes has to wait until somebody means it. */
export function HurriedCounter() {
  const t = useText();
  const container = useContainer();
  // Grows without end, and only the caption wraps around: at 4 the button shows the second step,
  // as 4 % 3 is 1, while the output says 4.
  const [step, setStep] = useState(0);
  // Even pages show "Next" and odd ones "Save". With `leadsOn`, the second click of a double click
  // on "Next" does not save.
  const [page, setPage] = useState(0);
  const [owed, setOwed] = useState(500_000);
  const [pieces, setPieces] = useState(0);
  const [invitations, setInvitations] = useState(0);
  const [isDeleted, setDeleted] = useState(false);
  return (
    <Sample name="a next step, a form's pages, a payment, a quantity, and something that can't be taken back">
      <IntentButton
        label={t(steps[step % steps.length]!)}
        isGrave
        onPress={() => setStep((now) => now + 1)}
        testId="next"
      />
      <IntentButton
        label={t(page % 2 ? save : next)}
        onPress={() => setPage((now) => now + 1)}
        leadsOn
        testId="go-on"
      />
      <IntentButton
        label={t(collectPayment)}
        intent="positive"
        onPress={async () => {
          // The dialog may stay open for long, so the amount is taken from the balance of that
          // later moment, not from the `owed` of this render. Without an amount, nothing changes.
          const paid = await askForPayment(container, owed);
          if (paid) setOwed((before) => before - paid);
        }}
        testId="pay"
      />
      <Stepper
        less={{ label: t(oneLess), onPress: () => setPieces((now) => now - 1) }}
        more={{ label: t(oneMore), onPress: () => setPieces((now) => now + 1), testId: 'more' }}
      >
        {pieces}
      </Stepper>
      <IntentButton
        label={t(deleteLabel)}
        intent="danger"
        onPress={async () => {
          const question = {
            of: 'delete',
            title: t(deleteLabel),
            confirmLabel: t(deleteLabel),
            danger: true,
          };
          // Only `undefined` means that nobody confirmed. Comparing with it, rather than testing
          // for a truthy value, lets any text count as a yes.
          if ((await askReason(container, question)) !== undefined) setDeleted(true);
        }}
        testId="delete"
      />
      <SlowInvitation onSent={() => setInvitations((now) => now + 1)} />
      <SavedSlowly />
      <output data-testid="done">
        {JSON.stringify({ step, page, owed, pieces, invitations, isDeleted })}
      </output>
    </Sample>
  );
}
