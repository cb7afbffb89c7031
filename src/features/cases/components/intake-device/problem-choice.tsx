import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { reportedProblem } from '../../texts.ts';
import * as texts from './texts.ts';

const MOST_SUGGESTIONS = 12;

interface ProblemChoiceProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  device: FormFields<IntakeDeviceDraft>;
}

/** What is wrong with a device: chips for the shop's usual faults, and a field for anything else. */
export function ProblemChoice({ keyPrefix, device }: ProblemChoiceProps) {
  const t = useText();
  const { problemIds, problemLabels, categoryId } = device.values;
  const common = (useWatch(commonProblemsProvider).data ?? [])
    .filter(({ deviceCategoryId }) => !deviceCategoryId || deviceCategoryId === categoryId)
    .slice(0, MOST_SUGGESTIONS);
  const offered: { id?: string; label: Text }[] =
    common.length > 0 ? common : texts.builtInProblems.map((label) => ({ label }));

  /** The fault may have been picked while the app was in another language. */
  const isPicked = (label: Text) => problemLabels.some((picked) => Object.values(label).includes(picked));

  function toggle(label: Text, id: string | undefined) {
    if (isPicked(label)) {
      device.change({
        problemLabels: problemLabels.filter((picked) => !Object.values(label).includes(picked)),
        problemIds: problemIds.filter((picked) => picked !== id),
      });
    } else {
      device.change({
        problemLabels: [...problemLabels, t(label)],
        problemIds: id ? [...problemIds, id] : problemIds,
      });
    }
  }

  return (
    <>
      <FieldGroup label={t(reportedProblem)} required>
        {offered.map(({ id, label }) => (
          <Chip
            key={id ?? label.fr}
            label={t(label)}
            selected={isPicked(label)}
            onToggle={() => toggle(label, id)}
            testId={id && `${keyPrefix}-problem-${id}`}
          />
        ))}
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
