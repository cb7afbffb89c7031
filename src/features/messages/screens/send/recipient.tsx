/*
 * Shows to whom a prepared message goes: a warning if there is no number, plain text for one, and
 * a select field for several. It keeps no state: the chosen number comes in as `value` and a new
 * choice goes out through `onChange`.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { noMobile } from '#core/phone/contact.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import type { PreparedMessage } from '../../data/prepare/prepare-message.ts';
import * as texts from './texts.ts';

interface RecipientProps {
  message: PreparedMessage;
  value: string | undefined;
  onChange: (phone: string) => void;
}

/** Chooses one of the customer's phone numbers. */
export function Recipient({ message: { recipients }, value, onChange }: RecipientProps) {
  const t = useText();
  const format = useFormats();
  const [only, ...others] = recipients;
  if (only === undefined) {
    return (
      <Note tone="danger" size="m" testId="send-invalid-phone">
        {t(noMobile)}
      </Note>
    );
  }
  const named = (phone: string) => t(texts.recipient, { phone: format.phone(phone) });
  // With a single number `onChange` is never called, so the sheet has to fall back to the first
  // recipient by itself.
  if (others.length === 0) return <p>{named(only)}</p>;
  return (
    <SelectField
      label={t(texts.recipient, { phone: '' })}
      hideLabel
      value={value}
      onChange={onChange}
      options={recipients.map((phone) => ({ value: phone, label: named(phone) }))}
      testId="send-to"
    />
  );
}
