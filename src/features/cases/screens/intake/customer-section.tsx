import { mdiAccount, mdiPhone } from '@mdi/js';
import { useState } from 'react';
import { useErrorText } from '#core/l10n/error-text.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { useWatch } from '#core/providers/index.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import { type CustomerSummary, customerMatchesProvider } from '#features/customers/index.ts';
import { CardButton } from '../../components/card-button.tsx';
import { useLast } from '../../components/use-last.ts';
import { LONGEST_NAME } from '../../data/intake/validate-intake.ts';
import styles from './customer-section.module.css';
import { KnownCustomerCard } from './known-customer-card.tsx';
import * as texts from './texts.ts';
import type { Intake } from './use-intake.ts';

/** Whose devices these are: somebody the shop knows, or somebody new. */
export function CustomerSection({ intake }: { intake: Intake }) {
  const { form, errors, update } = intake;
  if (!form.customerId) return <NewCustomer intake={intake} />;
  return (
    <KnownCustomerCard
      customerId={form.customerId}
      acknowledged={form.blacklistAcknowledged}
      mustAcknowledge={errors.has('customer.blacklist')}
      onAcknowledge={(blacklistAcknowledged) => update({ blacklistAcknowledged })}
      onChangeCustomer={() =>
        update({
          customerId: null,
          name: '',
          phone: '',
          secondPhone: '',
          blacklisted: false,
          blacklistAcknowledged: false,
        })
      }
    />
  );
}

function NewCustomer({ intake: { form, errors, update, phoneTaken } }: { intake: Intake }) {
  const t = useText();
  const errorText = useErrorText();
  const { matches, lookUp } = useMatches(form.phone, phoneTaken?.phone);
  const isSecondPhone = storedPhone(form.secondPhone) !== undefined;
  const phoneError = (field: 'phone' | 'second_phone', problem: Text) => {
    if (!errors.has(`customer.${field}`)) return undefined;
    return phoneTaken ? errorText(phoneTaken) : t(problem);
  };

  function pick({ id, name, primaryPhone, isBlacklisted }: CustomerSummary) {
    update({
      customerId: id,
      name,
      phone: primaryPhone ?? form.phone,
      blacklisted: isBlacklisted,
      blacklistAcknowledged: false,
    });
  }

  return (
    <Stack>
      <PhoneField
        label={t(texts.phone)}
        value={form.phone}
        onChange={(phone) => {
          update({ phone });
          lookUp(phone);
        }}
        error={phoneError('phone', form.phone.trim() ? texts.invalidPhone : fieldRequired)}
        icon={mdiPhone}
        required
        autoFocus={!form.phone && !form.name}
        testId="intake-phone"
      />
      {matches.length > 0 && (
        <section aria-label={t(texts.matchingCustomers)}>
          <h3 className={styles.caption}>{t(texts.matchingCustomers)}</h3>
          <Stack as="ul" gap={1}>
            {matches.map((customer) => (
              <li key={customer.id}>
                <Match customer={customer} onPick={() => pick(customer)} />
              </li>
            ))}
          </Stack>
        </section>
      )}
      <TextField
        label={t(texts.name)}
        value={form.name}
        onChange={(name) => {
          update({ name });
          lookUp(name);
        }}
        error={
          errors.has('customer.name')
            ? form.name.trim().length > LONGEST_NAME
              ? t(texts.tooManyCharacters, { count: LONGEST_NAME })
              : t(texts.nameMissing)
            : undefined
        }
        required
        autoCapitalize="words"
        testId="intake-name"
      />
      <PhoneField
        label={t(texts.secondPhone)}
        value={form.secondPhone}
        onChange={(secondPhone) => update({ secondPhone })}
        error={phoneError('second_phone', isSecondPhone ? texts.samePhones : texts.invalidPhone)}
        helper={t(texts.optional)}
        testId="intake-second-phone"
      />
    </Stack>
  );
}

function Match({ customer, onPick }: { customer: CustomerSummary; onPick: () => void }) {
  const t = useText();
  const format = useFormats();
  const { id, name, primaryPhone, lastVisitAt } = customer;
  const details = [
    primaryPhone && format.phone(primaryPhone),
    lastVisitAt !== null && t(texts.lastVisit, { date: format.date(lastVisitAt) }),
  ];
  return (
    <CardButton onPress={onPick} testId={`intake-match-${id}`}>
      <ListCard title={name} details={joinFacts(details)} start={<Icon path={mdiAccount} />} />
    </CardButton>
  );
}

const SHORTEST_SEARCH = 3;

/** The customers that somebody may be typing, once they pause; or whose number it is, where a save was refused for that. */
function useMatches(typed: string, taken: string | undefined) {
  const isLongEnough = (text: string) => text.trim().length >= SHORTEST_SEARCH;
  const [search, setSearch] = useState(isLongEnough(typed) ? typed : '');
  const matches =
    useLast(useWatch(customerMatchesProvider({ search: taken ?? search, limit: 5 })).data) ?? [];
  const delay = useDelay(setSearch, 250);
  return {
    matches,
    lookUp(text: string) {
      if (isLongEnough(text)) return delay.start(text);
      delay.cancel();
      setSearch('');
    },
  };
}
