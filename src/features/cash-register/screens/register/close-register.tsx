/*
 * Closes a session from a count of its drawer. The form keeps the sum, the pieces and a note;
 * counting pieces recalculates the sum, and typing a sum clears the pieces, so the two cannot
 * contradict each other. Saving asks for confirmation, writes the closing in a transaction, tells
 * the parent and then starts the printing, and a refusal at either of the first two steps ends it
 * there. While the form is dirty, the parent is told that counting has begun and leaving is
 * guarded.
 */
import { mdiLock } from '@mdi/js';
import { useEffect, useEffectEvent } from 'react';
import { textLimits } from '#core/data/text-limits.ts';
import { inOwnDirection, isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { branchNamed } from '#core/l10n/words.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { CashSession } from '../../data/sessions/cash-sessions.ts';
import { type CashCount, worthOf } from '../../data/sessions/notes-and-coins.ts';
import { needsOpenSession } from '../../data/sessions/open-cash-session.ts';
import { closeRegister, toleratedDifference } from '../../data/sessions/run-register.ts';
import { explainDifference } from '../../data/sessions/texts.ts';
import { unheardSinceProvider } from '../../data/sessions/unheard-since.ts';
import { registerNotSaved } from '../../texts.ts';
import { NoteCounter } from './note-counter.tsx';
import { printReportAfterClosing } from './report-on-paper.ts';
import * as texts from './texts.ts';
import { CashDifference } from './totals/cash-difference.tsx';

interface CloseRegisterProps {
  /**
   * A `deviceId` of null brings up the note about colleagues who have not been heard from.
   */
  session: Pick<CashSession, 'id' | 'deviceId' | 'branchName'>;
  /**
   * What the drawer should hold. It can change while somebody is counting, and the difference and
   * the need for a note follow it at the next render.
   */
  expectedCash: number;
  /** The cash expenses of the session, which nobody can correct once it is closed. */
  spent: number;
  onCount: (isBegun: boolean) => void;
  onClosed: (id: string) => void;
}

/**
 * The sum starts as undefined and not as 0, because an empty drawer is a valid count: a 0 has to
 * be entered on purpose.
 */
const nothingCounted = { countedCash: undefined as TypedNumber, count: {} as CashCount, note: '' };

/**
 * Closes the register. The cash is counted note by note or entered as a sum, and a difference has to be explained.
 */
export function CloseRegister({ session, expectedCash, spent, onCount, onClosed }: CloseRegisterProps) {
  const { id: sessionId, deviceId, branchName } = session;
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const tolerated = useWatch(toleratedDifference);
  const needsSession = useWatch(needsOpenSession);
  // The limit itself is still tolerated. With 500 expected and a tolerance of 5, a count of 495
  // needs no note, but 494 and 506 do. As long as no number is entered, no note is asked for.
  const needsNote = (counted: TypedNumber) =>
    typeof counted === 'number' && Math.abs(counted - expectedCash) > tolerated;

  const form = useForm(nothingCounted, {
    of: sessionId,
    // A note of spaces counts as empty. The error on the note appears only when the difference is
    // beyond the tolerance, while the sum is required in every case.
    check: ({ countedCash, note }) => ({
      countedCash: missing(countedCash) ?? wrongAmount(countedCash, { mayBeZero: true }),
      note: needsNote(countedCash) && note.trim() === '' ? explainDifference : undefined,
    }),
    async save(typed) {
      // Relies on `check` having refused a missing sum, since `Number(undefined)` would give NaN.
      const countedCash = Number(typed.countedCash);
      // The message has up to three sentences. Parts that do not apply are falsy and filtered out:
      // without a branch name and with `spent` at 0, only the middle one remains.
      const isMeant = await confirmDanger(container, {
        title: t(texts.closeItNow),
        message: [
          branchName && `${t(branchNamed, { name: inOwnDirection(branchName) })}.`,
          t(needsSession ? texts.closingExplained : texts.closingLeavesCashOut, {
            amount: format.money(countedCash),
          }),
          spent > 0 && t(texts.closingFixesExpenses, { amount: format.money(spent) }),
        ]
          .filter(Boolean)
          .join(' '),
        confirmLabel: t(texts.closeTheRegister),
      });
      if (!isMeant) return false;
      // `countedCash` has to come after the spread, so that the converted number replaces the
      // typed value.
      const closing = { ...typed, sessionId, countedCash };
      // The expected cash that the user had in view goes along with the write as `seen`. If the
      // answer is false, neither the parent is told nor a report printed.
      const closed = await decidedOn(container, { expected_cash: expectedCash }, (seen) =>
        container.read(syncWriterProvider).transaction(closeRegister, { ...closing, seen }),
      );
      if (closed === false) return false;
      // Called here and not by the form: once the session is closed, the page no longer shows this form.
      onClosed(sessionId);
      // Not awaited, so a slow printer does not hold up the form. It comes after the transaction
      // because the report is read from the saved session.
      void printReportAfterClosing(container, sessionId);
      return true;
    },
    failed: registerNotSaved,
  });
  // The parent passes a new `onCount` at each render. As an effect event, it is called in its
  // latest form without being a dependency, so the effect runs on mount and when `dirty` changes,
  // not at each render.
  const tellOfCount = useEffectEvent(onCount);
  useEffect(() => tellOfCount(form.dirty), [form.dirty]);
  useLeaveGuard(form.dirty, useNavigator().pop, { interrupt: form.interrupt });
  const { countedCash, count } = form.values;

  return (
    <Section title={t(texts.countedCash)} testId="cash-close-card">
      <Form form={form}>
        <Stack>
          <NoteCounter
            count={count}
            onChange={(pieces) => form.change({ count: pieces, countedCash: worthOf(pieces) })}
          />
          <AmountField
            {...form.field('countedCash')}
            onChange={(sum) => form.change({ countedCash: sum, count: {} })}
            label={t(texts.countedTotal)}
            required
            testId="cash-counted"
          />
          {typeof countedCash === 'number' && (
            <CashDifference expected={expectedCash} counted={countedCash} />
          )}
          {deviceId === null && <OthersUnheard />}
          <TextField
            {...form.field('note')}
            label={t(texts.closingNote)}
            required={needsNote(countedCash)}
            maxLength={textLimits.note}
            testId="cash-close-note"
          />
          <FormMessage form={form} testId="cash-close-error" />
          <Stack align="end">
            <IntentButton
              label={t(texts.closeTheRegister)}
              icon={mdiLock}
              loading={form.busy}
              onPress={form.submit}
              testId="cash-close-submit"
            />
          </Stack>
        </Stack>
      </Form>
    </Section>
  );
}

/** Without a connection, cash that colleagues have put into the same drawer looks like a surplus. */
function OthersUnheard() {
  const t = useText();
  const format = useFormats();
  const since = useWatch(unheardSinceProvider);
  // The sentence names the time since when nothing was heard; without one there is nothing to say.
  if (since === undefined) return null;
  return (
    <Note tone="warning" size="m" testId="cash-others-unheard">
      {t(texts.othersUnheard, { time: isolate(format.dateTime(since)) })}
    </Note>
  );
}
