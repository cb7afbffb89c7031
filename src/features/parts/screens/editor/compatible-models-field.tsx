/*
 * Edits a list of models through a text field with an add button, and shows each added model as a
 * chip that removes it. The list and the text still being typed both live in the form, under
 * compatibleModels and typedModel; only the flag for a refused entry is kept here.
 */
import { mdiClose } from '@mdi/js';
import { useRef, useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import { useText } from '#core/l10n/language.ts';
import { add } from '#core/l10n/messages.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import { compatibleModelLabel, withTypedModel } from '../../data/catalogue/compatible-models.ts';
import { partFields } from '../../texts.ts';
import { compatible as texts } from './texts.ts';
import type { TypedPart } from './typed-part.ts';

/** The models that a part fits, typed one by one. */
export function CompatibleModelsField({ form }: { form: FormOf<TypedPart> }) {
  const t = useText();
  // Set only by an attempt to add, so a text that is too long brings up this message on adding and
  // not while it is typed.
  const [isRefused, setRefused] = useState(false);
  const input = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const { compatibleModels, typedModel } = form.values;
  const field = form.field('typedModel');
  const refusal = form.error('compatibleModels');

  function addModel() {
    // A falsy result means the typed model was refused. The text then stays in the field to be
    // corrected. Otherwise the new list and the emptied text go into the form in a single change,
    // so the model is never both a chip and pending text.
    const models = withTypedModel(compatibleModels, typedModel);
    setRefused(!models);
    if (models) form.change({ compatibleModels: [...models], typedModel: '' });
    // Ready for the next model.
    input.current?.focus();
  }

  // One error shows at a time: the refused entry first, then the error of the typed text, then
  // that of the whole list. A chip's label is also its React key, so models in the list need
  // distinct labels.
  return (
    <Stack gap={2}>
      <TextField
        {...field}
        ref={input}
        onChange={(text) => {
          // Any edit withdraws the refusal, as it was about the previous text.
          setRefused(false);
          field.onChange(text);
        }}
        label={t(partFields.compatibleWith)}
        helper={t(texts.hint)}
        error={isRefused ? t(texts.tooLong) : (field.error ?? refusal)}
        onEnter={addModel}
        end={
          <IntentButton
            label={t(add)}
            variant="transparent"
            size="m"
            onPress={addModel}
            testId="part-form-compatible-add"
          />
        }
        testId="part-form-compatible"
      />
      {compatibleModels.length > 0 && (
        <ChipGroup>
          {compatibleModels.map((model) => (
            <Chip
              key={compatibleModelLabel(model)}
              label={compatibleModelLabel(model)}
              icon={mdiClose}
              selected
              onToggle={() =>
                form.change({
                  compatibleModels: compatibleModels.filter((other) => !sameValue(other, model)),
                })
              }
            />
          ))}
        </ChipGroup>
      )}
    </Stack>
  );
}
