import { mdiAccountOutline, mdiMagnify } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { type Container, useWatch } from '#core/providers/index.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import { customerMatchesProvider } from '#features/customers/index.ts';
import type { CartCustomer } from '../../../data/cart/cart.ts';
import * as texts from './texts.ts';

/** Finds somebody whom the shop knows, by name or phone. Nothing when nobody was picked. */
export function pickCustomer(container: Container): Promise<CartCustomer | undefined> {
  return showModal<CartCustomer>(container, <CustomerPicker />, { size: 's' });
}

const shortestSearch = 3;
const most = 8;

function CustomerPicker() {
  const t = useText();
  const format = useFormats();
  const close = useClose<CartCustomer>();
  const [typed, setTyped] = useState('');
  const [search, setSearch] = useState('');
  const pause = useDelay((text: string) => setSearch(text.length < shortestSearch ? '' : text), 250);
  const { status, data: found = [] } = useWatch(customerMatchesProvider({ search, limit: most }));

  function type(text: string) {
    setTyped(text);
    pause.start(text.trim());
  }

  return (
    <ModalScaffold title={t(texts.addCustomer)}>
      <Stack>
        <TextField
          value={typed}
          onChange={type}
          label={t(texts.customerHint)}
          icon={mdiMagnify}
          autoFocus
          testId="pos-customer-search"
        />
        {search && status === 'data' && found.length === 0 && (
          <Note size="m" testId="pos-customer-none">
            {t(texts.nobodyFound)}
          </Note>
        )}
        <div>
          {found.map(({ id, name, primaryPhone: phone }) => (
            <SectionRow
              key={id}
              start={<Icon path={mdiAccountOutline} />}
              label={name}
              detail={phone ? format.phone(phone) : undefined}
              onPress={() => close({ id, name, phone })}
              testId={`pos-customer-${id}`}
            />
          ))}
        </div>
      </Stack>
    </ModalScaffold>
  );
}
