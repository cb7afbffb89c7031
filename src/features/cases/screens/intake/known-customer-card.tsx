import { mdiAccount, mdiPhonePlusOutline } from '@mdi/js';
import { useCallback, useRef } from 'react';
import { caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { knownCustomerSummary, repairsInProgressOf } from '#core/l10n/counts/customers.ts';
import { credit, owes } from '#core/l10n/customer-money.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Icon } from '#core/ui/icon.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import {
  addCustomerPhone,
  type CustomerProfile,
  customerDetailProvider,
  primaryPhoneOf,
} from '#features/customers/data/index.ts';
import { caseDisplayReference } from '../../data/case-summary.ts';
import { customerCasesProvider } from '../../data/customer/customer-cases.ts';
import type { IntakeFormState } from '../../data/intake/intake-form-state.ts';
import styles from './known-customer-card.module.css';
import * as texts from './texts.ts';

interface KnownCustomerCardProps {
  customerId: string;
  form: FormOf<IntakeFormState>;
}

const nobody = {
  customerId: null,
  name: '',
  phone: '',
  secondPhone: '',
  typedPhones: [],
  blacklisted: false,
  blacklistAcknowledged: false,
};

/** The chosen customer with what matters at the counter: earlier visits, open repairs and debts. */
export function KnownCustomerCard({ customerId, form }: KnownCustomerCardProps) {
  const t = useText();
  const format = useFormats();
  const customer = useWatch(customerDetailProvider(customerId));
  const isNew = useRef(true);
  // The list entry that was chosen has disappeared, so the focus moves to this card, which can stand far above it. A page that
  // somebody comes back to stays as far scrolled as it was.
  const takeFocus = useCallback((card: HTMLElement | null) => {
    card?.focus({ preventScroll: true });
    if (isNew.current) card?.scrollIntoView({ block: 'nearest' });
    isNew.current = false;
  }, []);
  if (customer.status === 'loading' && !customer.data) return <Spinner />;
  const phone = customer.data && primaryPhoneOf(customer.data)?.phone;
  return (
    <div
      ref={takeFocus}
      tabIndex={-1}
      className={styles.card}
      aria-invalid={form.error('customerId') !== undefined}
      data-testid="intake-returning"
    >
      <div className={styles.head}>
        <Icon path={mdiAccount} size={24} />
        <div className={styles.who}>
          <p className={styles.name}>
            <UserText lines={2}>{customer.data?.name ?? t(texts.customerMissing)}</UserText>
          </p>
          {phone && <p>{format.phone(phone)}</p>}
        </div>
        <IntentButton
          label={t(texts.changeCustomer)}
          size="m"
          variant="transparent"
          onPress={() => form.change(nobody)}
          testId="intake-change-customer"
        />
      </div>
      {newNumbersOf(customer.data, form.values.typedPhones).map((number) => (
        <NewNumber key={number} customerId={customerId} phone={number} />
      ))}
      {customer.data && <History customer={customer.data} />}
      {/* Somebody may have taken them off the list meanwhile: the form still asks for the tick. */}
      {(customer.data?.isBlacklisted || form.values.blacklisted) && (
        <Blacklisted form={form} reason={customer.data?.blacklistReason ?? null} />
      )}
    </div>
  );
}

/** The typed numbers that are not known of the customer yet. */
function newNumbersOf(customer: CustomerProfile | undefined, typed: readonly string[]): string[] {
  if (!customer) return [];
  const numbers = new Set(typed.flatMap((text) => storedPhone(text) ?? []));
  return [...numbers].filter((number) => !customer.phones.some(({ phone }) => phone === number));
}

/** Offers to add a number that somebody typed before they found the customer. */
function NewNumber({ customerId, phone }: { customerId: string; phone: string }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const adding = useAction(() =>
    container.read(syncWriterProvider).transaction(addCustomerPhone, { customerId, phone }),
  );
  return (
    <IntentButton
      label={t(texts.addNumber, { phone: format.phone(phone) })}
      icon={mdiPhonePlusOutline}
      variant="subtle"
      size="m"
      loading={adding.busy}
      onPress={adding.run}
      testId="intake-add-phone"
    />
  );
}

function History({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const format = useFormats();
  const { id, casesCount, lastVisitAt, debtTotal, creditCache } = customer;
  const repairs = useWatch(customerCasesProvider(id)).data ?? [];
  const open = repairs.filter(({ status }) => !isClosedStatus(status));
  const [latest] = open;
  // The last visit may have been to buy something. A member who doesn't see all repairs doesn't know the last one.
  const lastRepairAt = repairs.length === casesCount ? repairs[0]?.receivedAt : undefined;
  return (
    <>
      {casesCount > 0 && lastVisitAt !== null && (
        <p>
          {t(knownCustomerSummary, { count: casesCount, date: format.date(lastRepairAt ?? lastVisitAt) })}
        </p>
      )}
      {latest && (
        <p>
          {t(repairsInProgressOf, {
            count: open.length,
            case: isolate(caseDisplayReference(latest)),
            status: t(caseStatuses.labels[latest.status]),
          })}
        </p>
      )}
      {(debtTotal > 0 || creditCache > 0) && (
        <Facts>
          {debtTotal > 0 && (
            <Fact label={t(owes)}>
              <MoneyText amount={debtTotal} tone="debt" />
            </Fact>
          )}
          {creditCache > 0 && (
            <Fact label={t(credit)}>
              <MoneyText amount={creditCache} tone="credit" />
            </Fact>
          )}
        </Facts>
      )}
    </>
  );
}

/** A warning about a blacklisted customer. Somebody has to confirm it before the repair can be saved. */
function Blacklisted({ form, reason }: { form: FormOf<IntakeFormState>; reason: string | null }) {
  const t = useText();
  return (
    <div className={styles.blacklisted}>
      <p className={styles.warning}>{t(texts.blacklisted, { reason: reason ?? '' })}</p>
      <Checkbox
        {...form.box('blacklistAcknowledged')}
        label={t(texts.takeInAnyway)}
        testId="intake-blacklist-ack"
      />
    </div>
  );
}
