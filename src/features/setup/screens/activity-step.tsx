/*
 * Lets the shop choose which kinds of device it repairs, as chips that are switched on and off.
 * The chosen keys live in a single form field, which `useStep` checks and saves. A sentence below
 * the chips sums up what the current choice will preload.
 */
import { sumOf } from '#core/data/group-by.ts';
import { textsOf } from '#core/data/json-values.ts';
import { useText } from '#core/l10n/language.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import * as texts from '../texts.ts';
import type { StepProps } from './setup-wizard.tsx';
import { StepPage } from './step-page.tsx';
import { useStep } from './use-step.ts';

export function ActivityStep({ stored, presets, onDone }: StepProps) {
  const t = useText();
  const step = useStep(
    { presets: textsOf(stored.presets) },
    {
      step: 'activity',
      // An empty choice cannot be saved, but the step can still be skipped, because skipping does
      // not run this check.
      check: (typed) => ({ presets: typed.presets.length > 0 ? undefined : texts.nothingChosen }),
      data: (typed) => typed,
      onDone,
    },
  );
  const { value, onChange, error } = step.form.field('presets');
  // The sentence is left out when nothing is chosen, since `Math.max` of no values is -Infinity.
  // For three presets with 7 problems and 90 days each, it shows 21 problems, the sum, and 90
  // days, the longest warranty.
  const chosen = presets.filter(({ key }) => value.includes(key));
  // Builds a new array instead of changing the form's value. A newly chosen key goes to the end,
  // so the keys are saved in the order of pressing.
  const toggle = (key: string) =>
    onChange(value.includes(key) ? value.filter((other) => other !== key) : [...value, key]);
  return (
    <StepPage {...step}>
      <FieldGroup label={t(texts.titles.activity)} hideLabel error={error}>
        {presets.map(({ key, name }) => (
          <Chip
            key={key}
            label={name}
            selected={value.includes(key)}
            onToggle={() => toggle(key)}
            testId={`setup.preset.${key}`}
          />
        ))}
      </FieldGroup>
      {chosen.length > 0 && (
        <p>
          {t(texts.preloaded, {
            problems: sumOf(chosen, ({ problems }) => problems),
            days: Math.max(...chosen.map(({ defaultWarrantyDays }) => defaultWarrantyDays)),
          })}
        </p>
      )}
    </StepPage>
  );
}
