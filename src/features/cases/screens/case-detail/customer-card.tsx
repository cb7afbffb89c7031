/*
 * Shows who the customer of a repair is and offers ways to reach them. It draws on two sources:
 * the repair's own detail, which is there from the start, and the customer record, which is
 * watched and may come later. `CustomerCard` settles which phone numbers count and hands them down
 * to `Ways`, which picks the buttons from those numbers, the user's permissions and the state of
 * the repair. `Callback` and `Name` look up what they need themselves and cope when there is
 * nothing to show or to open.
 */
import { mdiMessageTextOutline, mdiPhoneOutline, mdiPlus, mdiWhatsapp } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { contactOutcomes } from '#core/codes/contacts.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { call } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { callPhone, openWhatsApp } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { nowProvider } from '#core/time/now.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { primaryPhoneOf, whatsappPhoneOf } from '#features/customers/data/index.ts';
import { CustomerFlagBadges, customerPath } from '#features/customers/index.ts';
import { notifyCustomer, openCaseMessage } from '#features/messages/index.ts';
import { useCallbackTime } from '../../components/use-callback-time.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { caseCustomerProvider } from '../../data/detail/case-customer.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { messageAbout } from '../../data/message-for-status.ts';
import { beginRepair } from '../intake/begin-repair.ts';
import styles from './customer-card.module.css';
import { callBackOn, customer as customerTitle, newCaseForCustomer, viewCustomer } from './texts.ts';

/** The customer of a repair, with ways to reach them. */
export function CustomerCard({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const format = useFormats();
  const { id, customerId, customerName, customerPhone } = detail.summary;
  // Empty until the record has been read. The badges, the list of phones and the WhatsApp button
  // wait for it, while the name and the blacklist reason come from `detail` and do not.
  const customer = useWatch(caseCustomerProvider(id)).data;
  // The repair also holds a phone number. It is shown until the customer has been read.
  const ownPhone = customerPhone ?? undefined;
  // The number to call is the customer's primary phone, or else the repair's own. The fallback
  // applies while the customer is unread and also when they have no primary phone. WhatsApp has no
  // such fallback, because nothing here tells whether the repair's number can be used for it. A
  // count of 0 closed repairs becomes undefined through `||`, so the badges get no count instead
  // of a zero.
  return (
    <Section title={t(customerTitle)} testId="case-customer">
      <Stack gap={2} align="start">
        <Name id={customerId}>{customerName}</Name>
        {customer && (
          <CustomerFlagBadges
            customer={customer}
            loyalCount={customer.closedCasesCount || undefined}
            compact
            testId="case-customer-badges"
          />
        )}
        {detail.isCustomerBlacklisted && detail.blacklistReason && (
          <Note tone="danger" size="m" testId="case-customer-blacklist-reason">
            <bdi>{detail.blacklistReason}</bdi>
          </Note>
        )}
        {customer?.phones.map(({ phone, flaggedWrongNumberAt }) => (
          <p key={phone}>
            {joinFacts([
              format.phone(phone),
              Boolean(flaggedWrongNumberAt) && t(contactOutcomes.labels.wrong_number),
            ])}
          </p>
        ))}
        {!customer?.phones.length && ownPhone && <p>{format.phone(ownPhone)}</p>}
        <Callback repair={detail.summary} />
        <Ways
          detail={detail}
          phone={(customer && primaryPhoneOf(customer)?.phone) ?? ownPhone}
          whatsApp={customer && whatsappPhoneOf(customer)?.phone}
          isForgotten={Boolean(customer?.anonymizedAt)}
        />
      </Stack>
    </Section>
  );
}

/**
 * Reminds the reader of an agreed call back, and shows nothing if `useCallbackTime` finds none.
 */
function Callback({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  // The time is watched, so the note changes its tone while the card stays open. A call due at
  // 14:00 is not late at exactly 14:00, as `<` is strict, but it turns to the danger tone once the
  // watched time is past that.
  const now = useWatch(nowProvider);
  const callbackAt = useCallbackTime(repair);
  if (callbackAt === undefined) return null;
  return (
    <Note size="m" tone={callbackAt < now ? 'danger' : undefined} testId="case-callback">
      {t(callBackOn, { date: format.dateTime(callbackAt) })}
    </Note>
  );
}

/** The customer's name, which opens their page. */
function Name({ id, children }: { id: string; children: string }) {
  const t = useText();
  // Without a way to the customer's page this is falsy, and the name becomes plain text instead of
  // a button that does nothing. Both forms use `dir="auto"`, so a name is laid out by its own
  // script, whatever the language of the screen.
  const open = useWayTo()(customerPath(id));
  if (!open) {
    return (
      <p dir="auto" className={styles.name}>
        {children}
      </p>
    );
  }
  return (
    <button
      type="button"
      dir="auto"
      className={`${styles.name} ${styles.link}`}
      title={t(viewCustomer)}
      onClick={open}
      data-testid="case-customer-view"
    >
      {children}
    </button>
  );
}

interface WaysProps {
  detail: CaseDetail;
  /**
   * The number to call. Without one there is no call button.
   */
  phone: string | undefined;
  /**
   * The number to write to on WhatsApp, undefined if the customer is unread or has none.
   */
  whatsApp: string | undefined;
  /**
   * True once the customer record carries a date of anonymisation.
   */
  isForgotten: boolean;
}

/**
 * Buttons to call or write to the customer, or to take in another repair. Nobody can write to an anonymised customer,
 * and their next repair needs a new customer.
 */
function Ways({ detail, phone, whatsApp, isForgotten }: WaysProps) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { id, customerId, demo } = detail.summary;
  // What the buttons share. It is spread before the other props, so a button can override it, as
  // the one for a new repair does with its intent. `as const` keeps the literal types that the
  // props expect.
  const button = { intent: 'communicate', variant: 'outline', size: 'm' } as const;
  // Calling and WhatsApp depend on a number alone. The other two buttons are left out for a demo
  // repair and an anonymised customer, and each has its own permission: someone with
  // `cases.create` but without `cases.edit` can take in a new repair here but gets no button to
  // notify.
  return (
    <Row>
      {phone && (
        <IntentButton
          {...button}
          label={t(call)}
          icon={mdiPhoneOutline}
          onPress={() => callPhone(container, phone)}
          testId="case-customer-call"
        />
      )}
      {whatsApp && (
        <IntentButton
          {...button}
          label="WhatsApp"
          icon={mdiWhatsapp}
          iconOnly
          onPress={() => openWhatsApp(container, whatsApp)}
          testId="case-customer-whatsapp"
        />
      )}
      {!demo && !isForgotten && permissions.has('cases.edit') && (
        <IntentButton
          {...button}
          label={t(notifyCustomer)}
          icon={mdiMessageTextOutline}
          iconOnly
          onPress={() => openCaseMessage(container, id, messageAbout(detail))}
          testId="case-notify"
        />
      )}
      {!demo && !isForgotten && permissions.has('cases.create') && (
        <IntentButton
          {...button}
          label={t(newCaseForCustomer)}
          icon={mdiPlus}
          intent="primary"
          iconOnly
          onPress={() => beginRepair(container, customerId)}
          testId="case-new-for-customer"
        />
      )}
    </Row>
  );
}
