/*
 * Displays text fields in their various states, from filled to invalid and from one line to
 * several. They all share one setter, but some have a fixed empty value: typing into those leaves
 * them empty and changes the fields that show the shared value.
 */
import { mdiMagnify } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { TextField } from './text-field.tsx';

const name = text('Nom du client', 'Customer name', 'اسم الزبون');
const required = text('Ce champ est obligatoire', 'This field is required', 'هذا الحقل مطلوب');

export function TextFieldGallery() {
  const t = useText();
  // Starts with a text, so that the filled, disabled and multi-line samples have something to show
  // before anybody types.
  const [value, setValue] = useState('Amel Benali');
  return (
    <>
      <Sample name="filled, empty, invalid, disabled">
        <TextField label={t(name)} value={value} onChange={setValue} />
        <TextField label={t(name)} value="" onChange={setValue} helper="+213" />
        <TextField label={t(name)} value="" onChange={setValue} error={t(required)} />
        <TextField label={t(name)} value={value} onChange={setValue} disabled />
      </Sample>
      <Sample name="search, several lines">
        <TextField
          label={t(name)}
          value=""
          placeholder={t(name)}
          onChange={setValue}
          icon={mdiMagnify}
          hideLabel
        />
        <TextField label={t(name)} value="" onChange={setValue} icon={mdiMagnify} />
        <TextField label={t(name)} value={`${value}\n${value}`} onChange={setValue} lines={3} />
      </Sample>
    </>
  );
}
