/*
 * Shows a dialog that records the customer's answer to a quote and writes it in one transaction.
 * The caller's choice only preselects accepted or refused: the user can still switch, and the save
 * button, the reason field and the closing note follow. Saving goes through `decidedOn`, which
 * takes the total of the quote shown and provides the `seen` value that `answerQuote` gets.
 */
import { type ContactChannel, contactChannels } from '#core/codes/contacts.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { chooseAnOption } from '#core/l10n/words.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { todayProvider } from '#core/time/now.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { answerQuote } from '../../data/write/move-quote.ts';
import { AnswerChoice } from './answer-choice.tsx';
import * as texts from './texts.ts';

/**
 * The options of the channel field, in the order shown. Each key is saved as the channel, so it
 * must be a valid `ContactChannel`. The cast in the dialog would hide a wrong key from the
 * compiler.
 */
const channels = {
  visit: texts.inPerson,
  call: contactChannels.labels.call,
  whatsapp: contactChannels.labels.whatsapp,
  sms: contactChannels.labels.sms,
};

/** Asks for the customer's answer to a quote, and how they gave it. */
export function askForAnswer(
  container: Container,
  quote: QuoteSummary,
  isAccepted: boolean,
): Promise<unknown> {
  return showModal(container, <AnswerDialog quote={quote} isAccepted={isAccepted} />);
}

interface Answer {
  readonly isAccepted: boolean;
  /**
   * Undefined until the user picks a channel, so the dialog suggests none.
   */
  readonly channel: ContactChannel | undefined;
  readonly reason: string;
}

/**
 * `opened` is the rest of the props. It holds just `isAccepted`, and so can be spread into the
 * first values of the form.
 */
function AnswerDialog({ quote, ...opened }: { quote: QuoteSummary; isAccepted: boolean }) {
  const t = useText();
  const container = useContainer();
  const today = useWatch(todayProvider);
  const form = useForm<Answer>(
    { ...opened, channel: undefined, reason: '' },
    {
      of: `answer-quote ${quote.id}`,
      check: ({ channel }) => ({ channel: channel ? undefined : chooseAnOption }),
      // `channel!` relies on the check above, which reports a missing channel as a problem.
      // Without that check, undefined could reach the transaction.
      save: ({ channel, ...answer }) =>
        decidedOn(container, { total: quote.total }, (seen) =>
          container
            .read(syncWriterProvider)
            .transaction(answerQuote, { ...answer, quoteId: quote.id, seen, channel: channel!, today }),
        ),
      done: useClose(),
    },
  );
  // Taken from the form and not from the props, because the answer can change while the dialog is
  // open.
  const { isAccepted } = form.values;
  return (
    <FormDialog
      title={t(texts.answerToNumber, { number: isolate(quote.number) })}
      form={form}
      saveLabel={t(texts.saveAnswer)}
      saveIntent={isAccepted ? 'positive' : 'warning'}
      closesAtOnce
      testIds={{ save: 'quote-decision-submit' }}
    >
      <AnswerChoice {...form.field('isAccepted')} />
      <ChipField
        {...form.field('channel')}
        label={t(texts.howTheyAnswered)}
        options={Object.entries(channels).map(([channel, label]) => ({
          value: channel as ContactChannel,
          label: t(label),
          testId: `quote-channel-${channel}`,
        }))}
        required
      />
      {!isAccepted && (
        <TextField
          {...form.field('reason')}
          label={t(texts.refusalReason)}
          placeholder={t(texts.optional)}
          maxLength={textLimits.reason}
          testId="quote-refusal-reason"
        />
      )}
      <Note testId="quote-decision-next">{t(isAccepted ? texts.nextIsWork : texts.nextIsReopening)}</Note>
    </FormDialog>
  );
}
