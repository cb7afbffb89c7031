/*
 * Asks for the paper size of the receipt printer, as one choice out of the known sizes. The choice
 * starts from the stored size, and `useStep` saves it under the server's name.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { type ReceiptSize, receiptSizes } from '../data/steps.ts';
import * as texts from '../texts.ts';
import type { StepProps } from './setup-wizard.tsx';
import { StepPage } from './step-page.tsx';
import { useStep } from './use-step.ts';

export function PrintingStep({ stored, onDone }: StepProps) {
  const t = useText();
  // The stored answer is untyped JSON, so it is looked up among the known sizes. A stored `a4`
  // stays `a4`, while a missing or unknown value becomes `80mm` below.
  const known = receiptSizes.find((size) => size === stored.receipt_size);
  const initial: { size: ReceiptSize } = { size: known ?? '80mm' };
  const step = useStep(initial, {
    step: 'printing',
    data: ({ size }) => ({ receipt_size: size }),
    fields: { receipt_size: 'size' },
    onDone,
  });
  return (
    <StepPage {...step}>
      <RadioGroup
        {...step.form.field('size')}
        label={t(texts.receiptPrinter)}
        required
        options={receiptSizes.map((size) => {
          // The name is a plain string shared by the three languages, so only the detail goes
          // through `t`.
          const { name, detail } = texts.receiptPapers[size];
          return { value: size, label: isolate(name), detail: t(detail), testId: `setup.size.${size}` };
        })}
      />
    </StepPage>
  );
}
