import { mdiMessageTextOutline, mdiPhoneOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { contactChannels, contactOutcomes } from '#core/codes/contacts.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { callPhone } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { addDays } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { DateField } from '#core/ui/fields/date-field.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { TimeField } from '#core/ui/fields/time-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { messageModes, readyMessageProvider } from '#features/messages/data/index.ts';
import { notifyCustomer, openCaseMessage } from '#features/messages/index.ts';
import { billedCaseProvider } from '../../../data/bill/case-content.ts';
import { paidInCycle } from '../../../data/bill/paid-in-cycle.ts';
import { type CaseSummary, caseDisplayReference } from '../../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider } from '../../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { caseMovesProvider } from '../../../data/workflow/case-moves.ts';
import { moveCaseStatus } from '../../../data/workflow/move-case-status.ts';
import { recordContact } from '../../../data/workflow/record-contact.ts';
import { recordCustomerDecision } from '../../../data/workflow/record-decision.ts';
import { contactRequiredSetting } from '../../../data/workflow/workflow-settings.ts';
import { tellingNews } from '../telling-news.ts';
import { moveFailed, saved, statusReached } from '../texts.ts';
import { AnswerFields } from './answer-fields.tsx';
import {
  type ContactForm,
  type ContactMode,
  checkContact,
  contactOf,
  decisionEntries,
  devicesToDecide,
  emptyContact,
  LONGEST_NOTE,
  mayAnswer,
  statusAfter,
} from './contact-form.ts';
import * as texts from './texts.ts';

/** Notes how the customer was reached and what they said, and takes the repair where that leads. */
export function ContactDialog({ opened, mode }: { opened: CaseDetail; mode: ContactMode }) {
  const t = useText();
  const container = useContainer();
  const detail = useWatch(caseDetailProvider(opened.summary.id)).data ?? opened;
  const maySetPrice = useWatch(currentPermissionsProvider).has('cases.set_price');
  const moves = useWatch(caseMovesProvider);
  const isRequired = useWatch(contactRequiredSetting);
  const { customerName, customerPhone: phone } = detail.summary;
  // The customer hears of the devices and prices of now.
  const asked = mode === 'decision' ? devicesToDecide(detail) : [];
  const unpriced = asked.filter(({ proposedPrice }) => proposedPrice === null).map(({ id }) => id);
  const message = useWatch(readyMessageProvider(opened.summary.id)).data;
  const save = useSaveContact(detail, mode, asked);
  const empty: ContactForm = {
    ...emptyContact(asked, mode === 'ready' ? message : undefined),
    // Most are called back the same day.
    callbackDay: useWatch(todayProvider),
  };
  const form = useForm(empty, {
    check: (values) => checkContact(values, { mode, isRequired, unpriced }),
    save: (contact) => tellingNews(container, opened.summary.id, () => save(contact)),
    done: useDone(detail, mode),
    failed: moveFailed,
  });
  const { outcome } = form.values;
  const needsContact = mode === 'log' || isRequired;
  return (
    <FormDialog
      title={t(texts.title, { name: isolate(customerName) })}
      form={form}
      saveLabel={t(texts.saveContact)}
      testIds={{ save: 'contact-save', message: 'contact-error' }}
    >
      <Row>
        {phone && <CallButton phone={phone} onCall={() => form.change({ channel: 'call' })} />}
        {phone && mode === 'ready' && <WriteButton repair={detail.summary} />}
      </Row>
      <ChipField
        {...form.field('channel')}
        label={t(texts.fields.channel)}
        options={codeOptions(t, contactChannels, 'contact-channel')}
        required={needsContact}
      />
      <ChipField
        {...form.field('outcome')}
        label={t(texts.fields.outcome)}
        options={codeOptions(t, contactOutcomes, 'contact-outcome')}
        required={needsContact}
      />
      {outcome === 'call_back' && <CallbackFields form={form} />}
      <TextField
        {...form.field('note')}
        label={t(texts.fields.note)}
        lines={2}
        maxLength={LONGEST_NOTE}
        testId="contact-note"
      />
      {mode === 'ready' && (
        <Note size="m">{t(texts.leadsTo, { status: t(caseStatuses.labels.ready_for_pickup) })}</Note>
      )}
      {mode === 'decision' && (
        <Section title={t(texts.decision)}>
          <Stack gap={4}>
            {form.lines('answers').map((answer) => (
              <AnswerFields
                key={answer.key}
                device={detail.devices.find(({ id }) => id === answer.values.id)!}
                answer={answer}
                maySetPrice={maySetPrice}
                isOffered={(isAccepted) =>
                  mayAnswer(form.values, { id: answer.values.id, isAccepted }, { detail, moves })
                }
              />
            ))}
            <Outcome caseId={opened.summary.id} status={statusAfter(form.values, detail)} />
          </Stack>
        </Section>
      )}
    </FormDialog>
  );
}

function CallButton({ phone, onCall }: { phone: string; onCall: () => void }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  function call() {
    onCall();
    callPhone(container, phone);
  }
  return (
    <IntentButton
      label={t(texts.callNumber, { phone: format.phone(phone) })}
      icon={mdiPhoneOutline}
      intent="communicate"
      variant="outline"
      onPress={call}
      testId="contact-call"
    />
  );
}

/** Sends the customer the message that would be offered afterwards. It is the contact then. */
function WriteButton({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  const mayWrite = useWatch(currentPermissionsProvider).has('cases.edit') && !repair.demo;
  const isOff = useWatch(messageModes.ready_for_pickup) === 'off';
  if (!mayWrite || isOff) return null;
  return (
    <IntentButton
      label={t(notifyCustomer)}
      icon={mdiMessageTextOutline}
      intent="communicate"
      variant="outline"
      onPress={() => openCaseMessage(container, repair.id, 'ready_for_pickup')}
      testId="contact-message"
    />
  );
}

function CallbackFields({ form }: { form: Pick<ReturnType<typeof useForm<ContactForm>>, 'field'> }) {
  const t = useText();
  const today = useWatch(todayProvider);
  return (
    <>
      <DateField
        {...form.field('callbackDay')}
        label={t(texts.fields.callbackDay)}
        min={today}
        max={addDays(today, 365)}
        required
        testId="contact-callback"
      />
      <TimeField
        {...form.field('callbackTime')}
        label={t(texts.fields.callbackTime)}
        required
        testId="contact-callback-time"
      />
    </>
  );
}

function Outcome({ caseId, status }: { caseId: string; status: CaseStatus | undefined }) {
  const t = useText();
  const format = useFormats();
  const billed = useWatch(billedCaseProvider(caseId)).data;
  const paid = billed ? paidInCycle(billed) : 0;
  if (!status) return null;
  return (
    <Stack gap={2}>
      <Note size="m" testId="decision-target">
        {t(texts.resultingStatus, { status: t(caseStatuses.labels[status]) })}
      </Note>
      {status === 'quote_refused' && paid > 0 && (
        <Note size="m" testId="decision-deposit">
          {t(texts.depositLeft, { amount: format.money(paid) })}
        </Note>
      )}
    </Stack>
  );
}

/** Returns the status that the repair reached; nothing where the contact was only noted. */
function useSaveContact({ summary: repair }: CaseDetail, mode: ContactMode, asked: readonly CaseDevice[]) {
  const container = useContainer();
  return async (form: ContactForm): Promise<CaseStatus | undefined> => {
    const writer = container.read(syncWriterProvider);
    const zone = container.read(shopZoneProvider);
    const contact = contactOf(form, { mode, repair, zone });
    const caseId = repair.id;
    if (mode === 'decision') {
      const entries = decisionEntries(form, asked);
      return writer.transaction(recordCustomerDecision, { caseId, entries, contact });
    }
    const advanceToReady = mode === 'ready';
    if (contact) await writer.transaction(recordContact, { caseId, contact, advanceToReady });
    else await writer.transaction(moveCaseStatus, { caseId, to: 'ready_for_pickup' });
    return advanceToReady ? 'ready_for_pickup' : undefined;
  };
}

function useDone({ summary }: CaseDetail, mode: ContactMode) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  return (status: CaseStatus | undefined) => {
    close(true);
    const reference = caseDisplayReference(summary);
    if (!status) showSnack(container, t(saved));
    else if (mode === 'ready') showSnack(container, t(texts.markedReady, { reference }));
    else showSnack(container, t(statusReached, { reference, status: t(caseStatuses.labels[status]) }));
  };
}
