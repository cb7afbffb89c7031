/*
 * Shows the form that creates a support ticket. The form state starts from a blank ticket, is
 * checked locally, and goes through the support API when the user sends it. On success the created
 * ticket travels back as the result of the page, and the list screen uses it to open the
 * conversation. A failed sending shows its message next to the form instead.
 */
import { mdiSend } from '@mdi/js';
import { ticketCategories } from '#core/codes/support.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { send } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { codeOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, tooShort } from '#core/ui/form/checks.ts';
import { FormPage } from '#core/ui/form/form-page.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { FormSection } from '#core/ui/form/form-section.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { AttachmentsField } from '../../components/attachments-field.tsx';
import { type NewTicket, supportApiProvider } from '../../data/support-api.ts';
import * as words from '../../texts.ts';
import * as texts from './texts.ts';

/**
 * The category starts on a real code, so the select field has a valid choice from the beginning
 * and checkTicket needs no rule for it.
 */
const emptyTicket: NewTicket = { subject: '', category: 'how_to', body: '', attachments: [] };

/**
 * The length is looked at only when missing finds nothing, so an empty subject gets one message
 * and not two. A two-letter subject such as "Hi" passes the first check and is left to tooShort
 * with its minimum of 3. Attachments are optional and have no rule here.
 */
const checkTicket = ({ subject, body }: NewTicket): Problems<NewTicket> => ({
  subject: missing(subject) ?? tooShort(subject, 3),
  body: missing(body),
});

/** Writes to support. Closes with the new ticket. */
export function NewTicketScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const form = useForm(emptyTicket, {
    check: checkTicket,
    // The id is supplied by the form and not made here; createTicket receives it separately from
    // the values.
    save: (ticket, { id }) => container.read(supportApiProvider).createTicket(id, ticket),
    failed: words.sendingFailed,
    // Receives what createTicket resolved to. The pop must carry this ticket, because the write
    // function of SupportScreen awaits it and opens a conversation only if it gets one.
    done(ticket) {
      showSnack(container, t(texts.ticketSent));
      navigator.pop(ticket);
    },
  });
  return (
    <FormPage
      title={t(words.newTicket)}
      form={form}
      saveLabel={t(send)}
      saveIcon={mdiSend}
      testIds={{ save: 'support-send', message: 'support-send-error' }}
    >
      <FormSection>
        <TextField
          {...form.field('subject')}
          label={t(words.subject)}
          required
          maxLength={textLimits.ticket.subject}
          testId="support-subject"
        />
        <SelectField
          {...form.field('category')}
          label={t(words.category)}
          options={codeOptions(t, ticketCategories)}
          testId="support-category"
        />
        <TextField
          {...form.field('body')}
          label={t(texts.yourMessage)}
          required
          lines={4}
          maxLength={textLimits.ticket.body}
          testId="support-body"
        />
        <AttachmentsField {...form.field('attachments')} />
      </FormSection>
    </FormPage>
  );
}
