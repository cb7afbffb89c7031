/*
 * Opens a small dialog in which a member searches for a customer, and resolves with the one
 * picked. What is typed goes into the field at once, and after a short pause into the search that
 * customerMatchesProvider runs. A press on a row, Enter on a single match or a newly added
 * customer all end in the same close, which hands the result to the caller of pickCustomer. If
 * nobody is found and the caller allows it, NewCustomer offers to add the person.
 */
import { mdiAccountOutline, mdiAccountPlusOutline, mdiMagnify } from '@mdi/js';
import { useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { RowsFound } from '#core/ui/list/rows-found.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import type { CustomerSummary } from '../data/customer-list.ts';
import { customerMatchesProvider, type PickedCustomer } from '../data/customer-matches.ts';
import { askForNewCustomer } from '../screens/editor/new-customer-dialog.tsx';
import { newCustomer } from '../texts.ts';

export const addCustomer = text('Ajouter un client', 'Add a customer', 'إضافة زبون');
const searchHint = text(
  'Nom ou téléphone (3 caractères min.)',
  'Name or phone (3 characters min.)',
  'الاسم أو الهاتف (3 أحرف على الأقل)',
);
const nobodyFound = text('Aucun client trouvé', 'No customer found', 'لم يُعثر على زبون');

/**
 * Shown instead of the button to members without the permission customers.manage, so that they
 * know whom to ask.
 */
const askForCustomer = text(
  'Un membre qui gère les clients peut les ajouter dans « Clients ».',
  'A member who manages the customers can add them in “Customers”.',
  'يمكن لعضو يدير الزبائن إضافتهم من «الزبائن».',
);

interface PickOptions {
  /** Whether somebody who is looked for in vain may be a new customer. In a filter, they are not. */
  readonly mayBeNew?: boolean;
}

/** Lets a member find a customer by name or phone number. Undefined if none was picked. */
export function pickCustomer(
  container: Container,
  { mayBeNew = false }: PickOptions = {},
): Promise<PickedCustomer | undefined> {
  // The type given here must match the one that CustomerPicker gives to useClose, because the
  // value passed to close is what this promise yields.
  return showModal<PickedCustomer>(container, <CustomerPicker mayBeNew={mayBeNew} />, { size: 's' });
}

/**
 * The search hint names this number in all three languages, so they have to change together.
 */
const shortestSearch = 3;

function CustomerPicker({ mayBeNew }: Required<PickOptions>) {
  const t = useText();
  const format = useFormats();
  const close = useClose<PickedCustomer>();
  const [typed, setTyped] = useState('');
  // The trimmed text that is really searched for. It lags behind typed, and an empty string means
  // that no search is on.
  const [search, setSearch] = useState('');
  // Waits 250 ms so that not every keystroke starts a query. “al” is too short and clears the
  // search, “ali” is searched for.
  const pause = useDelay((text: string) => setSearch(text.length < shortestSearch ? '' : text), 250);
  // Matches come in portions of 8, and Rest below the rows deals with those that are left.
  const matches = usePortion(8, (limit) => customerMatchesProvider({ search, limit }));
  // The list is also empty while there is no data, so the code checks status as well before it
  // says that nobody was found.
  const { status, data: found = [] } = matches;

  // The field keeps the raw text, spaces included, while the search gets it trimmed. Trimming the
  // field itself would make it impossible to type a space between two names.
  function type(text: string) {
    setTyped(text);
    pause.start(text.trim());
  }

  // Hands over just the three fields of a picked customer, with primaryPhone renamed to phone.
  const pick = ({ id, name, primaryPhone: phone }: CustomerSummary) => close({ id, name, phone });
  // The one match that Enter may pick. If “ali” found one customer and the member has gone on to
  // “alim”, typed and search differ until the pause is over, and Enter does nothing. Without this
  // comparison it would pick somebody who matched the older text.
  const [only] = typed.trim() === search && found.length === 1 ? found : [];

  return (
    <ModalScaffold title={t(addCustomer)}>
      <Stack>
        <TextField
          value={typed}
          onChange={type}
          onEnter={() => only && pick(only)}
          label={t(searchHint)}
          icon={mdiMagnify}
          autoFocus
          testId="pos-customer-search"
        />
        <RowsFound count={search && status === 'data' ? matches.count : undefined} />
        {search && status === 'data' && found.length === 0 && (
          <>
            <Note size="m" testId="pos-customer-none">
              {t(nobodyFound)}
            </Note>
            {mayBeNew && <NewCustomer searched={typed.trim()} onMade={close} />}
          </>
        )}
        <div>
          {found.map((customer) => (
            <SectionRow
              key={customer.id}
              start={<Icon path={mdiAccountOutline} />}
              label={customer.name}
              detail={customer.primaryPhone ? format.phone(customer.primaryPhone) : undefined}
              onPress={() => pick(customer)}
              testId={`pos-customer-${customer.id}`}
            />
          ))}
          <Rest of={matches} testId="pos-customer-more" />
        </div>
      </Stack>
    </ModalScaffold>
  );
}

/** Adds the customer who was not found. Members who can't do so read who can. */
function NewCustomer({ searched, onMade }: { searched: string; onMade: (made: PickedCustomer) => void }) {
  const t = useText();
  const container = useContainer();
  // The permission is watched, so the view follows if it changes. Hooks have to stay above this
  // early return, as React needs the same ones in each render.
  if (!useWatch(currentPermissionsProvider).has('customers.manage')) return <Note>{t(askForCustomer)}</Note>;
  async function make() {
    // The dialog receives the text that was searched for. If it ends without a customer, the
    // picker stays open and the search can go on.
    const made = await askForNewCustomer(container, searched);
    if (made) onMade(made);
  }
  return (
    <Row>
      <IntentButton
        label={t(newCustomer)}
        icon={mdiAccountPlusOutline}
        variant="outline"
        onPress={make}
        testId="pos-customer-new"
      />
    </Row>
  );
}
