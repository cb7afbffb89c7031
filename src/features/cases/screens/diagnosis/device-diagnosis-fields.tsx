/*
 * Draws the part of the diagnosis form that belongs to one device. The values live in the `form`
 * that the caller passes in, and the inputs read and write through it. The switch `notRepairable`
 * chooses between a reason and a proposed repair with its prices. Suggested labour prices follow
 * as buttons, which fill in the same form through `withLaborPrice`.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { useFirst } from '#core/ui/list/use-portion.ts';
import { DeviceFact } from '../../components/device-fact.tsx';
import { DeviceTitle } from '../../components/device-title.tsx';
import type { CaseDevice } from '../../data/detail/case-device.ts';
import type { LaborPriceLine } from '../../data/labor-prices.ts';
import type { DeviceDiagnosis } from './device-diagnosis.ts';
import styles from './device-diagnosis-fields.module.css';
import { withLaborPrice } from './labor-suggestions.ts';
import * as texts from './texts.ts';

interface DeviceDiagnosisFieldsProps {
  device: CaseDevice;
  form: FormFields<DeviceDiagnosis>;
  /**
   * Governs the two amount fields only. The suggestions depend on their own list, so an empty one
   * hides them.
   */
  maySetPrice: boolean;
  suggestions: readonly LaborPriceLine[];
  /** The cursor is in the first field when the form opens. */
  autoFocus: boolean;
}

/** The diagnosis of one device: what is wrong, and the repair with its price, or why it cannot be repaired. */
export function DeviceDiagnosisFields(props: DeviceDiagnosisFieldsProps) {
  const { device, form, maySetPrice } = props;
  const t = useText();
  // The item index keeps the test ids of several devices apart, as in `diag-0-found` and
  // `diag-1-found`.
  const key = `diag-${device.itemIndex}`;
  // Joins the form's props for a field with its label, so each name used here needs an entry in
  // `texts.fields`. `id` is excluded because it ties the diagnosis to its device and is never
  // typed.
  const field = <K extends Exclude<keyof DeviceDiagnosis, 'id'>>(name: K) => ({
    ...form.field(name),
    label: t(texts.fields[name]),
  });
  // Switching to “not repairable” swaps the inputs, and nothing here clears what was typed in the
  // hidden ones. Whoever checks or saves the form must therefore look at `notRepairable` before
  // the price. If labour is free, its field is left out, but the proposed price is still required.
  return (
    <section className={styles.device}>
      <header>
        <DeviceTitle device={device} />
        <DeviceFact label={t(texts.fields.reportedProblem)} value={device.reportedProblem} />
        {device.laborFree && <Note size="m">{t(texts.laborFree)}</Note>}
      </header>
      <TextField
        {...field('diagnosis')}
        required
        lines={2}
        autoFocus={props.autoFocus}
        testId={`${key}-found`}
      />
      <Switch
        {...form.box('notRepairable')}
        label={t(texts.fields.notRepairable)}
        testId={`${key}-not-repairable`}
      />
      {form.values.notRepairable ? (
        <TextField {...field('reason')} required maxLength={textLimits.reason} testId={`${key}-reason`} />
      ) : (
        <>
          <TextField {...field('proposedRepair')} testId={`${key}-proposed`} />
          {maySetPrice && (
            <div className={styles.prices}>
              {!device.laborFree && (
                <AmountField {...field('laborPrice')} centimes plain testId={`${key}-labor`} />
              )}
              <AmountField {...field('proposedPrice')} centimes plain required testId={`${key}-price`} />
            </div>
          )}
          <Suggestions {...props} testId={`${key}-suggestion`} />
        </>
      )}
    </section>
  );
}

/**
 * Gets all the props of the fields above, with a test id made from the device's key. An added “s”
 * names the group, and the id of a line names its button.
 */
function Suggestions({ device, suggestions, form, testId }: DeviceDiagnosisFieldsProps & { testId: string }) {
  const t = useText();
  const format = useFormats();
  // Starts with the first 8 lines in the order given, so the caller must put the best matches in
  // front. `Rest` gets the same portion and stands for the lines beyond it. The hook has to run
  // before the return for an empty list.
  const closest = useFirst(8, suggestions, device.id);
  if (suggestions.length === 0) return null;
  // A click works on the values as they are now, so what was typed since the form opened goes into
  // `withLaborPrice`. That also gets the whole list of suggestions, not just the lines on screen.
  // The type `button` keeps the click from submitting a form around it.
  return (
    <FieldGroup label={t(texts.suggestedPrices)} testId={`${testId}s`}>
      <div className={styles.suggestions}>
        {closest.data.map((line) => (
          <button
            key={line.id}
            type="button"
            className={styles.suggestion}
            onClick={() => form.change(withLaborPrice(form.values, line, suggestions))}
            data-testid={`${testId}-${line.id}`}
          >
            {t(texts.applyPrice, { repair: line.repairLabel, price: format.money(line.price) })}
          </button>
        ))}
      </div>
      <Rest of={closest} />
    </FieldGroup>
  );
}
