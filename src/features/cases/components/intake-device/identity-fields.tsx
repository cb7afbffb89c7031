import { useText } from '#core/l10n/language.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import type { DeviceError } from '../../data/intake/validate-intake.ts';
import styles from './identity-fields.module.css';
import { SerialField } from './serial-field.tsx';
import * as texts from './texts.ts';
import { useTooLong } from './use-too-long.ts';

interface IdentityFieldsProps {
  device: IntakeDeviceDraft;
  errors: ReadonlySet<DeviceError>;
  onChange: (changes: Partial<IntakeDeviceDraft>) => void;
  /** Begins the test id of each field. */
  keyPrefix: string;
}

/** Which device of its kind it is. */
export function IdentityFields({ device, errors, onChange, keyPrefix }: IdentityFieldsProps) {
  const t = useText();
  const tooLong = useTooLong(errors);
  return (
    <div className={styles.identity}>
      <TextField
        label={t(texts.brand)}
        value={device.brand}
        onChange={(brand) => onChange({ brand })}
        error={tooLong('brand')}
        testId={`${keyPrefix}-brand`}
      />
      <TextField
        label={t(texts.model)}
        value={device.model}
        onChange={(model) => onChange({ model })}
        error={tooLong('model')}
        testId={`${keyPrefix}-model`}
      />
      <TextField
        label={t(texts.color)}
        value={device.color}
        onChange={(color) => onChange({ color })}
        error={tooLong('color')}
        testId={`${keyPrefix}-color`}
      />
      <SerialField
        keyPrefix={keyPrefix}
        value={device.serial}
        onChange={(serial) => onChange({ serial })}
        error={tooLong('serial_imei')}
      />
    </div>
  );
}
