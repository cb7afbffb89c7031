/*
 * Shows one dialog for adding to the blacklist, editing the reason and removing. The mode decides
 * the title, the starting text, whether a reason is needed and how the button looks. Saving runs
 * setFlags in a transaction of the sync writer, so unlike a call to an online API it goes through
 * this device's own data.
 */
import { isReason } from '#core/data/reason.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { setFlags } from '../../data/customer-flags.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import * as texts from './texts.ts';

type Mode = 'add' | 'edit' | 'remove';

/**
 * A mode that is added to the type needs its title here too.
 */
const titles = { add: texts.addTitle, edit: texts.editTitle, remove: texts.removeTitle };

/** Puts a customer on the blacklist, changes the reason, or takes them off it. */
export function changeBlacklist(
  container: Container,
  customer: CustomerProfile,
  mode: Mode,
): Promise<unknown> {
  return showModal(container, <BlacklistDialog customer={customer} mode={mode} />);
}

function BlacklistDialog({ customer, mode }: { customer: CustomerProfile; mode: Mode }) {
  const t = useText();
  const container = useContainer();
  // When removing, this is shown as plain text. It fills the field in advance only when editing,
  // so adding starts with an empty field.
  const current = customer.blacklistReason ?? '';
  const isRemoved = mode === 'remove';
  const form = useForm(
    { reason: mode === 'edit' ? current : '' },
    {
      of: `blacklist ${mode} ${customer.id}`,
      // Removing shows no field and its reason stays empty. Checking it all the same would hold up
      // the save over a field that isn't on the screen.
      check: ({ reason }) => ({
        reason: isRemoved || isReason(reason, textLimits.briefReason) ? undefined : texts.reasonWrong,
      }),
      // A reason puts the customer on the list or replaces the old reason, and null takes them
      // off. decidedOn gets the reason that this dialog was opened with, and the value it passes
      // on as seen goes into setFlags with the change.
      save: ({ reason }) =>
        decidedOn(container, { blacklistReason: customer.blacklistReason }, (seen) =>
          container
            .read(syncWriterProvider)
            .transaction(setFlags, customer.id, { blacklist: isRemoved ? null : { reason }, seen }),
        ),
      failed: texts.failed,
      done: useClose(),
    },
  );
  return (
    <FormDialog
      title={t(titles[mode])}
      form={form}
      saveLabel={t(isRemoved ? texts.removeTitle : texts.saveReason)}
      saveIntent={mode === 'add' ? 'danger' : 'primary'}
      testIds={{ save: 'blacklist-save', message: 'blacklist-error' }}
    >
      {isRemoved ? (
        <p dir="auto">{current}</p>
      ) : (
        <TextField
          {...form.field('reason')}
          label={t(texts.reason)}
          helper={t(texts.reasonHint)}
          lines={2}
          maxLength={textLimits.briefReason}
          countsCharacters
          autoFocus
          testId="blacklist-reason"
        />
      )}
    </FormDialog>
  );
}
