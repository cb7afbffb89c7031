/*
 * Shows the customer part of the intake: a card once a customer is chosen, otherwise fields for a
 * new one with matching customers below. Typing a phone or a name updates the form and starts a
 * delayed search. Picking a match writes that customer into the form, and the id set there
 * switches the section to the card. If saving was refused because a number is taken, that number
 * replaces the search, so its owner is offered.
 */
import { mdiAccount, mdiPhone } from '@mdi/js';
import { useMemo, useState } from 'react';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { LeavingContext, useContainer } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { Settling } from '#core/ui/actions/settling.tsx';
import { PersonNameField } from '#core/ui/fields/person-name-field.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import {
  type CustomerSummary,
  customerDetailProvider,
  customerMatchesProvider,
  PhoneAlreadyUsed,
} from '#features/customers/data/index.ts';
import { CardButton } from '../../components/card-button.tsx';
import { customerCasesProvider } from '../../data/customer/customer-cases.ts';
import type { IntakeFormState } from '../../data/intake/intake-form-state.ts';
import styles from './customer-section.module.css';
import { KnownCustomerCard } from './known-customer-card.tsx';
import * as texts from './texts.ts';

/** The customer: somebody from the shop's list, or a new one. */
export function CustomerSection({ form }: { form: FormOf<IntakeFormState> }) {
  const { customerId } = form.values;
  const { isSaving } = form;
  // What is saved would appear here for a moment before the next page: as another customer with this number, for example.
  const leaving = useMemo(
    () => ({
      // A getter, so whoever reads `current` gets the state at that moment and not the one at the
      // last render. The object stays the same while `isSaving` does, so starting a save does not
      // change the context value.
      get current() {
        return isSaving();
      },
    }),
    [isSaving],
  );
  return (
    <LeavingContext value={leaving}>
      {customerId ? <KnownCustomerCard customerId={customerId} form={form} /> : <NewCustomer form={form} />}
    </LeavingContext>
  );
}

function NewCustomer({ form }: { form: FormOf<IntakeFormState> }) {
  const t = useText();
  const container = useContainer();
  const { values, change } = form;
  // The phone already in the form starts the search, so a form that opens with a number shows
  // matches without any typing.
  const { matches, lookUp } = useMatches(values.phone, takenPhone(form));
  const found = matches.data ?? [];

  // The form is changed only after the wait, so the new customer's fields stay in place until the
  // card can be drawn with its data.
  async function pick({ id, name, primaryPhone, isBlacklisted }: CustomerSummary) {
    // Otherwise the devices below move up, and down again once the card is filled.
    await untilRead(container, [customerDetailProvider(id), customerCasesProvider(id)]);
    // All fields go in one change, because `customerId` alone already swaps the fields for the
    // card. `typedPhones` keeps the two numbers as typed, since `phone` may be overwritten;
    // without a primary phone the typed one stays. The acknowledgement is reset, so one given
    // earlier does not count for this customer.
    change({
      customerId: id,
      name,
      phone: primaryPhone ?? values.phone,
      typedPhones: [values.phone, values.secondPhone],
      blacklisted: isBlacklisted,
      blacklistAcknowledged: false,
    });
  }

  return (
    <Stack>
      <PhoneField
        {...form.field('phone')}
        label={t(texts.phone)}
        onChange={(phone) => {
          // This `onChange` replaces the one spread from `form.field`, so it has to write the
          // value itself before it starts the search.
          change({ phone });
          lookUp(phone);
        }}
        icon={mdiPhone}
        required
        autoFocus={!values.phone && !values.name}
        testId="intake-phone"
      />
      <PersonNameField
        {...form.field('name')}
        label={t(texts.name)}
        onChange={(name) => {
          // Phone and name share one search, and the field typed in last decides it: a name of two
          // letters empties the search even if a full number stands above.
          change({ name });
          lookUp(name);
        }}
        required
        testId="intake-name"
      />
      <PhoneField
        {...form.field('secondPhone')}
        label={t(texts.secondPhone)}
        helper={t(texts.optional)}
        testId="intake-second-phone"
      />
      {/* They come by themselves. Here they move no field away under a finger, and no stranger is pressed for one. */}
      <Settling meaning={found.map(({ id }) => id).join()}>
        {found.length > 0 && (
          <section aria-label={t(texts.matchingCustomers)}>
            <h3 className={styles.caption}>{t(texts.matchingCustomers)}</h3>
            <Stack as="ul" gap={1}>
              {found.map((customer) => (
                <li key={customer.id}>
                  <Match customer={customer} onPick={() => pick(customer)} />
                </li>
              ))}
            </Stack>
            <Rest of={matches} testId="intake-match-more" />
          </section>
        )}
      </Settling>
    </Stack>
  );
}

function Match({ customer, onPick }: { customer: CustomerSummary; onPick: () => void }) {
  const t = useText();
  const format = useFormats();
  const { id, name, primaryPhone, lastVisitAt } = customer;
  // A missing phone or visit leaves an empty entry for `joinFacts`. The visit is compared with
  // null, since a plain truth test would also drop a time of 0.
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

/** The phone number for which saving was refused, because it belongs to another customer. */
function takenPhone({ failure, values }: FormOf<IntakeFormState>): string | undefined {
  if (!(failure instanceof PhoneAlreadyUsed)) return undefined;
  // Looks for the refused number among the current ones, in stored form. Once the user corrects
  // that field nothing is found, and the normal search applies again.
  return [values.phone, values.secondPhone].map(storedPhone).find((phone) => phone === failure.phone);
}

/**
 * Counted without surrounding spaces, so ' ab ' is still too short.
 */
const SHORTEST_SEARCH = 3;

/**
 * Customers who match the typed text, looked up when the typing pauses. If a number was refused as taken, its owner.
 */
function useMatches(typed: string, taken: string | undefined) {
  const isLongEnough = (text: string) => text.trim().length >= SHORTEST_SEARCH;
  // Holds the text being searched for, which lags behind the typed one. The first value is set
  // without delay, and a short one becomes an empty search.
  const [search, setSearch] = useState(isLongEnough(typed) ? typed : '');
  // A refused number goes before the typed search. The list begins with five matches, and `Rest`
  // gets the same portion to offer more.
  const matches = usePortion(5, (limit) => customerMatchesProvider({ search: taken ?? search, limit }), {
    keepsLast: true,
  });
  const delay = useDelay(setSearch, 250);
  return {
    matches,
    lookUp(text: string) {
      if (isLongEnough(text)) return delay.start(text);
      // Without this, a search still waiting for 'ame' would start after the text was cut to 'am'
      // and bring matches back.
      delay.cancel();
      setSearch('');
    },
  };
}
