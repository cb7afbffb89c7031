/*
 * Shows one dialog for three occasions: noting a contact, taking answers to prices, and telling
 * the customer that a device is ready. The repair is watched while the dialog is open, and the
 * devices to ask about are worked out from its current state. The contact fields and the answers
 * share one form, which `checkContact` checks before the hook from `useSaveContact` stores it. An
 * answer can also fill in how the customer was reached, so both halves of the form stay in step.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { readyMessageProvider } from '#features/messages/data/index.ts';
import { type CaseDetail, caseDetailProvider } from '../../../data/detail/case-detail.ts';
import { decidedDevices } from '../../../data/workflow/change-decision.ts';
import { contactRequiredSetting } from '../../../data/workflow/workflow-settings.ts';
import { tellingNews } from '../telling-news.ts';
import { moveFailed } from '../texts.ts';
import { ContactFields } from './contact-fields.tsx';
import {
  type ContactForm,
  type ContactMode,
  checkContact,
  type DeviceAnswer,
  decisionEntries,
  devicesToDecide,
  emptyContact,
  priceToAnswer,
  reachedWith,
} from './contact-form.ts';
import { DecisionFields } from './decision-fields.tsx';
import { CallButton, WriteButton } from './reach-buttons.tsx';
import * as texts from './texts.ts';
import { useContactSaved, useSaveContact } from './use-save-contact.ts';

interface ContactDialogProps {
  /**
   * Gives the id to watch, and stands in for the repair until the watched one has loaded.
   */
  opened: CaseDetail;
  /**
   * `asksAgain` belongs with `decision`: the other modes ask about no device, so the answers would
   * count as unchanged and the check would report that on each save.
   */
  mode: ContactMode;
  /** The customer thinks better of their answers: asks for them once more. */
  asksAgain?: boolean;
}

/** Notes a contact with the customer and their answers, and moves the repair on accordingly. */
export function ContactDialog({ opened, mode, asksAgain = false }: ContactDialogProps) {
  const t = useText();
  const container = useContainer();
  const detail = useWatch(caseDetailProvider(opened.summary.id)).data ?? opened;
  const isRequired = useWatch(contactRequiredSetting);
  const message = useWatch(readyMessageProvider(opened.summary.id)).data;
  // Follows the repair live: the customer must hear the current devices and prices.
  const devices = asksAgain ? decidedDevices(detail) : devicesToDecide(detail);
  // Stays empty outside `decision`, so the form then holds no answers and no device is checked for
  // one.
  const asked = mode === 'decision' ? devices : [];
  // A yes to one of these needs a price typed with it, because there is none to agree to. Zero is
  // accepted as a typed price, an empty field is not.
  const unpriced = asked.filter((device) => priceToAnswer(device) === null).map(({ id }) => id);
  const save = useSaveContact(detail, mode, { asked, asksAgain });
  // `decisionEntries` leaves out answers that match the recorded decision and bring no new price.
  // A device accepted before and accepted again gives no entry, so nothing has changed; the same
  // yes with 400 typed gives one.
  const isSame = (typed: ContactForm) => asksAgain && decisionEntries(typed, asked).length === 0;
  // The last message is handed over in `ready` alone, where it presets the channel and marks the
  // customer as reached. `callbackDay` must come after the spread, which would otherwise put it
  // back to undefined.
  const empty: ContactForm = {
    ...emptyContact(asked, mode === 'ready' ? message : undefined),
    // Customers who ask to be called back mostly mean the same day.
    callbackDay: useWatch(todayProvider),
  };
  // The key differs by purpose, repair and cycle, so what is typed for cycle 1 is not taken for
  // the form of cycle 2.
  const form = useForm(empty, {
    of: `contact ${asksAgain ? 'again' : mode} ${opened.summary.id} ${detail.summary.currentCycle}`,
    // Comes last so that unchanged answers replace the list of problems per device with one
    // message for all of them.
    check(values) {
      const problems = checkContact(values, { mode, isRequired, unpriced });
      return { ...problems, ...(isSame(values) && { answers: texts.sameAnswers }) };
    },
    save: (contact) => tellingNews(container, opened.summary.id, () => save(contact)),
    done: useContactSaved(detail, mode),
    failed: moveFailed,
  });
  const { customerName, customerPhone: phone } = detail.summary;
  // Takes the new answer as an argument because `form.values` may still hold the previous one;
  // `reachedWith` skips the stored answer with the same id. With no channel chosen and none
  // required, the form is left alone and no contact is saved. If one is required, a first yes
  // gives `visit` and `agreed`.
  function noteReached(answer: Pick<DeviceAnswer, 'id' | 'isAccepted'>) {
    // Without a contact, an answer counts as given at the counter. Some shops want one for each.
    if (isRequired || form.values.channel) form.change(reachedWith(form.values, answer));
  }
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
      <ContactFields form={form} required={mode === 'log' || isRequired} />
      {mode === 'ready' && (
        <Note size="m">{t(texts.leadsTo, { status: t(caseStatuses.labels.ready_for_pickup) })}</Note>
      )}
      {mode === 'decision' && (
        <DecisionFields form={form} detail={detail} isSame={isSame(form.values)} onAnswer={noteReached} />
      )}
    </FormDialog>
  );
}
