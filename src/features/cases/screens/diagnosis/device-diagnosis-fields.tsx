import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { Problems } from '#core/ui/form/use-checked-form.ts';
import type { CaseDevice } from '../../data/detail/case-device.ts';
import type { LaborPriceLine } from '../../data/labor-prices.ts';
import { DeviceFact } from '../../parts/device-fact.tsx';
import { type DeviceDiagnosis, LONGEST_REASON } from './device-diagnosis.ts';
import styles from './device-diagnosis-fields.module.css';
import * as texts from './texts.ts';

interface DeviceDiagnosisFieldsProps {
  device: CaseDevice;
  typed: DeviceDiagnosis;
  onChange: (change: Partial<DeviceDiagnosis>) => void;
  problems: Problems<DeviceDiagnosis>;
  maySetPrice: boolean;
  suggestions: readonly LaborPriceLine[];
}

/** One device in the diagnosis: what was found, and its repair with a price, or why there is none. */
export function DeviceDiagnosisFields(props: DeviceDiagnosisFieldsProps) {
  const { device, typed, onChange, problems, maySetPrice } = props;
  const t = useText();
  const key = `diag-${device.itemIndex}`;
  const field = <K extends keyof DeviceDiagnosis>(name: K) => {
    const problem = problems[name];
    return {
      label: t(texts.fields[name]),
      value: typed[name],
      onChange: (value: DeviceDiagnosis[K]) => onChange({ [name]: value }),
      ...(problem instanceof Object && { error: t(problem) }),
    };
  };
  const name = [device.brand, device.model].filter(Boolean).join(' ');
  return (
    <section className={styles.device}>
      <header>
        <h3 className={styles.title}>
          <bdi dir="ltr">{device.labelCode}</bdi> · <bdi>{name || '—'}</bdi>
        </h3>
        <DeviceFact label={t(texts.fields.reportedProblem)} value={device.reportedProblem} />
      </header>
      <TextField {...field('diagnosis')} required lines={2} testId={`${key}-found`} />
      <Switch
        label={t(texts.fields.notRepairable)}
        checked={typed.notRepairable}
        onChange={(notRepairable) => onChange({ notRepairable })}
        testId={`${key}-not-repairable`}
      />
      {typed.notRepairable ? (
        <TextField {...field('reason')} required maxLength={LONGEST_REASON} testId={`${key}-reason`} />
      ) : (
        <>
          <TextField {...field('proposedRepair')} testId={`${key}-proposed`} />
          {maySetPrice && (
            <div className={styles.prices}>
              <AmountField {...field('laborPrice')} centimes plain testId={`${key}-labor`} />
              <AmountField {...field('proposedPrice')} centimes plain required testId={`${key}-price`} />
            </div>
          )}
          <Suggestions {...props} testId={`${key}-suggestion`} />
        </>
      )}
    </section>
  );
}

function Suggestions({
  suggestions,
  typed,
  onChange,
  testId,
}: DeviceDiagnosisFieldsProps & { testId: string }) {
  const t = useText();
  const format = useFormats();
  if (suggestions.length === 0) return null;
  /** What was written already is the technician's word. */
  const apply = ({ price, repairLabel }: LaborPriceLine) =>
    onChange({
      laborPrice: price,
      proposedPrice: typeof typed.proposedPrice === 'number' ? typed.proposedPrice : price,
      proposedRepair: typed.proposedRepair.trim() ? typed.proposedRepair : repairLabel,
    });
  return (
    <ChipGroup label={t(texts.suggestedPrices)} testId={`${testId}s`}>
      {suggestions.map((line) => (
        <button
          key={line.id}
          type="button"
          className={styles.suggestion}
          onClick={() => apply(line)}
          data-testid={`${testId}-${line.id}`}
        >
          {t(texts.applyPrice, { repair: line.repairLabel, price: format.money(line.price) })}
        </button>
      ))}
    </ChipGroup>
  );
}
