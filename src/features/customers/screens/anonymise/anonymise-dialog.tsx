/*
 * Asks for a reason and a typed confirmation word, then anonymises the customer through the online
 * API. anonymiseCustomer first turns down customers with open repairs or unsettled money, judged
 * by the profile it was given, and otherwise waits for the dialog. The dialog closes with true
 * once the save has succeeded, and only then are a sync requested and the success message shown.
 */
import { ApiError } from '#core/api/api-error.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { wrongReason } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { customerOnlineApiProvider } from '../../data/customer-online-api.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import * as texts from './texts.ts';

/** Removes a customer's name and contact details for good. Refused while they have open repairs, debts or credit. */
export async function anonymiseCustomer(container: Container, customer: CustomerProfile): Promise<void> {
  function say(words: Text, testId: string): void {
    showSnack(container, container.read(screenTextProvider)(words), { testId });
  }
  if (customer.openCasesCount > 0) return say(texts.openRepairs, 'customer-anonymize-blocked');
  // Each amount is compared with zero, not tested for being positive, so a balance of either sign
  // blocks.
  if (customer.balanceCache !== 0 || customer.creditCache !== 0) {
    return say(texts.openBalance, 'customer-anonymize-blocked');
  }
  const isDone = await showModal<boolean>(container, <AnonymiseDialog customer={customer} />, { size: 's' });
  // A dialog that ends without true has anonymised nothing as far as is known here, so it ends
  // without a message.
  if (!isDone) return;
  // Nothing is written to local rows here, so the sync is what brings the result to this device.
  // It is not awaited, and the message doesn't wait for it.
  void container.read(syncEngineProvider).requestSync();
  say(texts.done, 'customer-anonymize-done');
}

/**
 * Must be in upper case, because the check trims and upper-cases the input before it looks here: "
 * anonymiser " passes, "anonymise" does not.
 */
const words = ['ANONYMISER', 'ANONYMIZE'];

function AnonymiseDialog({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const form = useForm(
    { reason: '', confirmation: '' },
    {
      of: `anonymise ${customer.id}`,
      check: ({ reason, confirmation }) => ({
        reason: wrongReason(reason, textLimits.briefReason),
        confirmation: words.includes(confirmation.trim().toUpperCase()) ? undefined : texts.wordWrong,
      }),
      async save({ reason, confirmation }, { id }) {
        const api = container.read(customerOnlineApiProvider);
        // The server judges the word as well. Only its answer about the word is replaced by an
        // error at the field, and any other failure is thrown on unchanged.
        await api.anonymise(customer.id, reason, confirmation, id).catch((error: unknown) => {
          throw isWrongWord(error) ? wrongWord(t(texts.wordWrong)) : error;
        });
      },
      done: () => close(true),
    },
  );
  return (
    <FormDialog
      title={t(texts.title, { name: inOwnDirection(customer.name) })}
      form={form}
      saveLabel={t(texts.anonymise)}
      saveIntent="danger"
      testIds={{ save: 'customer-anonymize-confirm', message: 'customer-anonymize-error' }}
    >
      <Note size="m">{t(texts.explained)}</Note>
      <TextField
        {...form.field('reason')}
        label={t(texts.reason)}
        maxLength={textLimits.briefReason}
        countsCharacters
        testId="customer-anonymize-reason"
      />
      <TextField
        {...form.field('confirmation')}
        label={t(texts.word)}
        autoCapitalize="characters"
        spellCheck={false}
        testId="customer-anonymize-word"
      />
    </FormDialog>
  );
}

function isWrongWord(error: unknown): boolean {
  return error instanceof ApiError && error.code === 'confirmation_mismatch';
}

/** Makes the form show this message at the field for the confirmation word, like a refusal by the server. */
function wrongWord(message: string): ApiError {
  // The key is the name of the form field. It must stay the same as in the form's values and in
  // form.field, or the message has no field to appear at.
  const errors = { confirmation: [{ message }] };
  return new ApiError('validation', 'validation_failed', {
    body: { code: 'validation_failed', errors, meta: {}, extras: {} },
  });
}
