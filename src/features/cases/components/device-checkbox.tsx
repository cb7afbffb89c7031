import { joinFacts } from '#core/l10n/isolate.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import type { CaseDevice } from '../data/detail/case-device.ts';

interface DeviceCheckboxProps {
  device: Pick<CaseDevice, 'id' | 'labelCode' | 'brand' | 'model'>;
  detail: string;
  /** The ids of the devices that are ticked. */
  ticked: readonly string[];
  onChange: (ticked: readonly string[]) => void;
  testId: string;
}

/** A checkbox for one of several devices, named by the code on its label and its make. */
export function DeviceCheckbox({ device, detail, ticked, onChange, testId }: DeviceCheckboxProps) {
  const { id, labelCode, brand, model } = device;
  return (
    <Checkbox
      label={joinFacts([labelCode, [brand, model].filter(Boolean).join(' ') || '—'])}
      detail={detail}
      checked={ticked.includes(id)}
      onChange={(checked) => onChange(checked ? [...ticked, id] : ticked.filter((other) => other !== id))}
      testId={testId}
    />
  );
}
