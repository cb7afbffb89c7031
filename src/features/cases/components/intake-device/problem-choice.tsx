import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Rest } from '#core/ui/list/rest.tsx';
import { useFirst } from '#core/ui/list/use-portion.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { isPicked, offeredProblems, usualProblems, withToggled } from '../../data/intake/problem-picks.ts';
import { reportedProblem } from '../../texts.ts';
import * as texts from './texts.ts';

interface ProblemChoiceProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  device: FormFields<IntakeDeviceDraft>;
}

/** What is wrong with a device: chips for the shop's usual faults, and a field for anything else. */
export function ProblemChoice({ keyPrefix, device }: ProblemChoiceProps) {
  const t = useText();
  const known = useWatch(commonProblemsProvider).data ?? [];
  const usual = useFirst(12, usualProblems(device.values, known), device.values.categoryId);
  return (
    <>
      <FieldGroup label={t(reportedProblem)} required>
        {offeredProblems(device.values, usual.data, known, texts.builtInProblems).map(({ id, label }) => (
          <Chip
            key={id ?? label.fr}
            label={t(label)}
            selected={isPicked(device.values, label)}
            onToggle={() =>
              device.change(withToggled(device.values, { id, label }, { name: t(label), known }))
            }
            testId={id && `${keyPrefix}-problem-${id}`}
          />
        ))}
        <Rest of={usual} />
      </FieldGroup>
      <TextField
        {...device.field('problemText')}
        label={t(texts.describeProblem)}
        lines={2}
        testId={`${keyPrefix}-problem`}
      />
    </>
  );
}
